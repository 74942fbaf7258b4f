// What protractor and ruler have in common: the child brings a tool to a drawing, and only then gets the question.
//
// Places are in the style's own space, in which tool, drawing and menus stand side by side.
#pragma once

#include "engine/input/Pointer.h"
#include "questionstyles/QTemplate.h"
#include "questionstyles/QuestionStyle.h"
#include "questionstyles/parts/AnswerPanel.h"

class MeasuringStyle : public QuestionStyle {
 public:
  Ref<SceneObject> boundingBox;  // where the tool's pivot may go

  FIELDS(boundingBox)

 protected:
  // The panel stays hidden until the question is asked.
  void PrepareFollowUp(const Question& question, AnswerPanel& panel, std::vector<std::string> answers);
  void AskFollowUp();

  Vec2 Local(Vec2 canvasPoint) const { return object->CanvasToLocal(canvasPoint); }
  Vec2 InBounds(Vec2 place) const;
  static float DegreesOf(Vec2 direction);

 private:
  QTemplate::SecondPart followUp;
  Ref<AnswerPanel> answerPanel;
};

QuestionTheme MeasuringTheme(const Question& question);
