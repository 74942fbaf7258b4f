#include "questionstyles/QuestionStyle.h"

COMPONENT(QuestionScreen)
COMPONENT(QuestionStyle)

Ref<QuestionScreen> QuestionStyle::ExerciseManager() {
  if (!exerciseManager) exerciseManager = object->GetAbove<QuestionScreen>();
  return exerciseManager;
}
