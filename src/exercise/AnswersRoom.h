// The room of the question screen in which the answers are scaled to fit. It shares the screen with the worked example
// so that neither covers the other, and the answers stay as large as they can.
#pragma once

#include <vector>

#include "engine/objects/Component.h"
#include "ui/ScaledToFit.h"

class AnswersRoom : public Component {
 public:
  Ref<ScaledToFit> answers;
  Ref<SceneObject> exampleFrame, exampleFramePosition;
  std::vector<Ref<SceneObject>> questionTexts;  // beside the example, all in the same place
  float exampleScale = 1;                       // of the frame, as it is laid out

  void Clear();    // before a style is made
  void Arrange();  // for the style that stands there now
  void LateUpdate() override;

  FIELDS(answers, exampleFrame, exampleFramePosition, questionTexts, exampleScale)

 private:
  struct Arrangement {
    float level;  // of the answers, see ScaledToFit
    float exampleScale = 1;
    bool isBesideExample = false;
    bool isTall = false;           // see TallStage
    bool isBelowQuestion = false;  // the example: a long question needs the whole width
    bool isLeft = false;           // the example: a keypad keeps its place
  };
  Vec2 arrangedScreen, usualStage;
  Vec2 exampleShift;          // from the place beside the question
  float moreForQuestion = 0;  // than the usual height

  std::vector<Arrangement> WaysWithLargePicture(float usualLevel, float lowestLevel) const;
  void PlaceExample(float scale, Vec2 shift);
  void SetStage(bool isTall);
  void GiveQuestion(float moreHeight);
  void Apply(const Arrangement& arrangement);
  bool HasRoomFor(const Arrangement& arrangement) const;  // that was applied
  bool IsAnswerCovered() const;
  float MissingForQuestion() const;  // height
};
