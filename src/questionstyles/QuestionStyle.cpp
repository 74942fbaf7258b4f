#include "questionstyles/QuestionStyle.h"

#include "ui/dialogs/CoversScreen.h"

COMPONENT(QuestionScreen)
COMPONENT(QuestionStyle)

Ref<QuestionScreen> QuestionStyle::ExerciseManager() {
  if (!exerciseManager) exerciseManager = object->GetAbove<QuestionScreen>();
  return exerciseManager;
}

bool QuestionStyle::IsKeyboardInteractionEnabled() const {
  return interactionEnabled && keyboardInteractionEnabled && !CoversScreen::Covers(*object);
}
