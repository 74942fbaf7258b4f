// The area of the question screen for the answers, which are scaled to fit. Arranges them and the worked example so
// that neither covers the other, and enlarges the example's picture if there's room.
#pragma once

#include <vector>

#include "engine/objects/Component.h"
#include "ui/ScaledToFit.h"

class AnswersArea : public Component {
 public:
  Ref<ScaledToFit> answers;
  Ref<SceneObject> exampleFrame, exampleFramePosition, examplePicture;
  std::vector<Ref<SceneObject>> questionTexts;  // next to the example, all in the same place
  float exampleScale = 1;                       // the frame's scale in the layout file

  void Clear();                             // call before creating a style
  void MakeRoomForExample();                // ends the question's text before the example, if there is one
  void SetQuestionRightInset(float inset);  // the distance from the question's text to the right edge of its area
  void Arrange();                           // call when the current style has been created
  void LateUpdate() override;

  FIELDS(answers, exampleFrame, exampleFramePosition, examplePicture, questionTexts, exampleScale)

 private:
  struct Arrangement {
    float level;  // vertical position of the answers, see ScaledToFit
    float exampleScale = 1;
    bool isBesideExample = false;
    bool isStacked = false;        // see StackedLayout
    bool isBelowQuestion = false;  // puts the example below a long question, which needs the whole width
    bool isLeft = false;           // puts the example on the left, so that a keypad can keep its place

    bool HasEnlargedExample() const { return exampleScale > 1; }
  };
  Vec2 arrangedScreenSize, usualStageSize;
  Vec2 exampleShift;              // from its usual place next to the question
  float extraQuestionHeight = 0;  // extra height of the question's text area

  float InsetNextToExample(float scale) const;
  bool CanStackAnswers() const;
  std::vector<Arrangement> LargePictureArrangements(float usualLevel, float roomiestLevel) const;
  float QuestionRightInset(float scale, Vec2 shift) const;
  void PlaceExample(float scale, Vec2 shift);
  void SetStacked(bool isStacked);
  void SetExtraQuestionHeight(float moreHeight);
  void MakeRoomForThirdLine();
  void Apply(const Arrangement& arrangement);
  bool HasRoomFor(const Arrangement& arrangement) const;  // call after Apply
  bool IsAnswerCovered() const;
  float MissingQuestionHeight() const;  // returns the extra height that the question's text needs
};
