#include "learningzone/ILearningZone.h"

#include "engine/tasks/Waits.h"
#include "network/AnalyticsManager.h"

COMPONENT(ILearningZone)

void ILearningZone::ShowTargetOverviewPopup() { targetOverviewPopup->Show(); }

Task<void> ILearningZone::OpenAssignments() {
  AnalyticsManager::LogEvent("show_modal", "modal_type", "Added Assignments");
  co_await addedAssignmentPopup->Show();
}

Task<void> ILearningZone::ShowMessageWhenPossible(std::string title, std::string message) {
  co_await Until([this] { return CanShowMessages(); });
  okPopup->ShowPopup({.title = title, .message = message, .position = object->PositionInWorldUnits()});
}
