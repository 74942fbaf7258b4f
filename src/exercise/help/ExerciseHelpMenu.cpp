#include "exercise/help/ExerciseHelpMenu.h"

#include "exercise/ExerciseManager.h"

COMPONENT(ExerciseHelpMenu)

void ExerciseHelpMenu::OnDisable() {
  if (exerciseManager) exerciseManager->EnableAllKeypadsAndKeyboards();
}
