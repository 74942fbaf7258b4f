// The child sorts the letters of a word into vowels and consonants.
//
// Question fields: `question` is the word.
#pragma once

#include "questionstyles/parts/AnswerBox.h"
#include "questionstyles/sorting/ZoneStyle.h"

class QSSvac : public ZoneStyle {
 public:
  Ref<SceneObject> tileTemplate, vowels, consonants;
  Ref<AnswerBox> answerBox;

  void LoadQuestion(const Question& questionData) override;
  void CheckAnswer() override;

  FIELDS(tileTemplate, vowels, consonants, answerBox)

 private:
  float TileScale(float count, float spacing) const;
  void AddHomeMarker(float x);
  void AddLetter(const std::string& letter, float x);
  Vec2 OffsetInZone(int rank, int count, Vec2 room, Vec2 tileSize) const override;
  void ShowMistake() override { answerBox->ShowMistake(); }
};
