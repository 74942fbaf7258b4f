// What an answer is put into shows a mistake: it shakes, and its ring turns red for a moment.
//
//   <object name="answerBox" component="AnswerBox"> <shape name="ring" ring="8"/> … </object>
#pragma once

#include "engine/drawing/graphics/Graphic.h"

class QuestionStyle;

class AnswerBox : public Component {
 public:
  Ref<Graphic> ring;

  void ShowMistake();

  FIELDS(ring)
};

// Sets the status of a style that has no such box. At a mistake `shaken` shakes, but not in the placement.
void SubmitOrShake(QuestionStyle& style, bool isRight, SceneObject& shaken);
