// A box for answers that can show a mistake: it shakes, and its ring turns red for a moment.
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

// Shakes the object to show a mistake. Returns false if it's already moving.
bool ShakeIfStill(SceneObject& object);

// For styles without an AnswerBox. Sets the submit status, and after a mistake, shakes `objectToShake`, except in the
// placement test.
void SubmitAndShakeIfWrong(QuestionStyle& style, bool isCorrect, SceneObject& objectToShake);
