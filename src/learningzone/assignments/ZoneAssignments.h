// Keeps the assignments on this device in sync with the backend.
#pragma once

#include <vector>

#include "data/records/AddedExtra.h"
#include "engine/objects/Component.h"
#include "engine/tasks/Task.h"

class ILearningZone;

class ZoneAssignments : public Component {
 public:
  Ref<ILearningZone> zone;

  Task<void> GetAssignments();  // loads them from the backend
  // Replaces the assignments on this device with the backend's. Also tells the backend which ones the child has
  // finished.
  Task<void> InsertAssignments(std::vector<AddedExtra> assignments);
  Task<void> RefreshIfNeeded();  // asks the backend, unless it has just sent them

  FIELDS(zone)

 private:
  bool updatedAssignments = false;  // since the path was last drawn

  Task<void> ReportFinishedAssignments(int childId, std::string token, std::vector<int> finishedIds);
};
