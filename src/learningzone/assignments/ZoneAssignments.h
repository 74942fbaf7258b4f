// Keeps the assignments on this device in step with the backend.
#pragma once

#include <vector>

#include "data/records/AddedExtra.h"
#include "engine/objects/Component.h"
#include "engine/tasks/Task.h"

class ILearningZone;

class ZoneAssignments : public Component {
 public:
  Ref<ILearningZone> zone;

  Task<void> GetAssignments();                                        // from the backend
  Task<void> InsertAssignments(std::vector<AddedExtra> assignments);  // the device keeps these
  Task<void> BringUpToDate();                                         // asks the backend unless it has just told them

  FIELDS(zone)

 private:
  bool updatedAssignments = false;  // since the path was last drawn
};
