#include "questionstyles/QuestionStyle.h"

#include "ui/dialogs/ModalBackdrop.h"

COMPONENT(QuestionScreen)
COMPONENT(QuestionStyle)

Ref<QuestionScreen> QuestionStyle::ExerciseManager() {
  if (!exerciseManager) exerciseManager = object->GetInParents<QuestionScreen>();
  return exerciseManager;
}

bool QuestionStyle::IsKeyboardInteractionEnabled() const {
  return interactionEnabled && keyboardInteractionEnabled && !ModalBackdrop::Covers(*object);
}
