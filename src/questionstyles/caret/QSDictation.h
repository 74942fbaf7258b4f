// The child hears a sentence and types it. They can look at the written sentence three times.
//
// Question fields: `a` has the accepted sentences, separated by bars. The clip "<id>_answer" speaks the first one.
#pragma once

#include "engine/audio/AudioSource.h"
#include "questionstyles/QuestionStyle.h"
#include "questionstyles/caret/CaretText.h"
#include "questionstyles/parts/AnswerBox.h"

class QSDictation : public QuestionStyle {
 public:
  Ref<AudioSource> answerAudioSource;
  Ref<Button> hintButton;
  Ref<Graphic> answerFace, hintFace;    // the coloured parts of the two tabs
  std::vector<Ref<Group>> hintCircles;  // one for each hint that the child may use
  Ref<CaretText> sentence;
  Ref<SceneObject> hiddenContent;  // the hint
  Ref<Keyboard> keyboard;
  Ref<AnswerBox> answerBox;

  void LoadQuestion(const Question& questionData) override;
  void SetTab(int index);  // answerTab, or hintTab, which uses up a hint each time
  void ToggleHint();
  Task<void> Listen();

  FIELDS(answerAudioSource, hintButton, answerFace, hintFace, hintCircles, sentence, hiddenContent, keyboard, answerBox)
  ACTIONS(SetTab, ToggleHint, Listen)

 private:
  static constexpr int answerTab = 0, hintTab = 1;  // the layout file calls SetTab(0)
  std::vector<std::string> possibleAnswers;
  std::string sentenceKey;
  int helpIndex = 0;  // the number of hints used so far

  Task<void> LoadSentenceAudio();
  void UseUpHint();
  void ColourTabs(bool showsHint);
  void ShowHintsLeft(const Color& circleColour);
  void Delete();
  void CheckAnswer();
};
