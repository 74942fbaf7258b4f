// The child types the missing words into the gaps of a paragraph, one gap at a time.
//
// Question fields: `a` is the paragraph, "The opposite of hot is {cold}."
#pragma once

#include "engine/audio/AudioSource.h"
#include "questionstyles/QuestionStyle.h"
#include "questionstyles/gaps/GapParagraph.h"
#include "questionstyles/parts/AnswerBox.h"
#include "ui/keys/Keyboard.h"

class QSInsertType : public QuestionStyle {
 public:
  Ref<AudioSource> fullSpaceSound;
  Ref<SceneObject> cursor, spaceTemplate;
  Ref<Keyboard> keyboard;
  Ref<GapParagraph> paragraph;
  Ref<AnswerBox> answerBox;

  void LoadQuestion(const Question& questionData) override;
  void SelectSpace(int index);
  void Update() override;

  FIELDS(fullSpaceSound, cursor, spaceTemplate, keyboard, paragraph, answerBox)

 private:
  std::vector<std::string> spaceValues;  // the answers
  std::vector<Ref<Text>> spaces;         // what the child types
  int spaceIndex = 0;

  void AddSpace(const Rect& room);
  void HighlightSelectedSpace();
  void RemoveOverflowingLetter();
  bool IsCorrect(int index) const;
  void CheckAnswer();
};
