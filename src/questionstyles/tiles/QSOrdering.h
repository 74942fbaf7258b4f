// Up to four tiles that the child puts in order.
//
// Question fields: `a` to `d` are the values in the right order. "#cat" is a picture, "{{1/2}}" a fraction.
#pragma once

#include "engine/ui/Groups.h"
#include "questionstyles/parts/AnswerBox.h"
#include "questionstyles/parts/TileStyle.h"

class QSOrdering : public TileStyle {
 public:
  Ref<SceneObject> tileObject, spaceObject;  // templates
  Ref<Row> tileRow;
  Ref<SceneObject> spaceRow;
  Ref<AnswerBox> answerBox;

  void LoadQuestion(const Question& questionData) override;
  void CheckAnswer();  // marks the answer when the last space is filled

  FIELDS(tileObject, spaceObject, tileRow, spaceRow, answerBox)

 private:
  std::vector<std::string> answerFields;
  bool isFull = false;

  void OnTilesRearranged() override { CheckAnswer(); }
  bool IsCorrect() const;
};
