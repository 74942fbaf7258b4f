// Base of the protractor and ruler styles: the child moves a tool to a drawing, and only then gets the question.
//
// Positions are in the style's local space; tool, drawing and menus are siblings there.
#pragma once

#include "engine/input/Pointer.h"
#include "questionstyles/QTemplate.h"
#include "questionstyles/QuestionStyle.h"
#include "questionstyles/parts/AnswerPanel.h"

class MeasuringStyle : public QuestionStyle {
 public:
  Ref<SceneObject> boundingBox;  // the tool's pivot can't leave this area while the child moves it freely

  FIELDS(boundingBox)

 protected:
  // Fills the panel, which stays hidden until AskFollowUp is called.
  void PrepareFollowUp(const Question& question, AnswerPanel& panel, std::vector<std::string> answers);
  void AskFollowUp();

  Vec2 Local(Vec2 canvasPoint) const { return object->CanvasToLocal(canvasPoint); }
  Vec2 ClampToBounds(Vec2 position) const;
  static float SignedAngleInDegrees(Vec2 direction);

 private:
  QTemplate::SecondPart followUp;
  Ref<AnswerPanel> answerPanel;
};

QuestionTheme MeasuringTheme(const Question& question);
