// Up to four tiles that the child puts in order.
//
// Texts: `a` to `d` are the values in their right order. "#cat" is a picture, "{{1/2}}" a fraction.
#pragma once

#include "questionstyles/parts/AnswerBox.h"
#include "questionstyles/parts/TileStyle.h"

class QSOrdering : public TileStyle {
 public:
  Ref<SceneObject> tileObject, spaceObject;  // one of each, to copy
  Ref<AnswerBox> answerBox;

  void LoadQuestion(const Question& questionData) override;
  void CheckAnswer();  // once every tile lies in a space

  FIELDS(tileObject, spaceObject, answerBox)

 private:
  std::vector<std::string> answerFields;
  bool isFull = false;

  void OnMoved() override { CheckAnswer(); }
  bool IsRight() const;
};
