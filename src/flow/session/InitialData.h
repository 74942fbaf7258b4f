// What the backend knows about the signed-in child: the placement, the weekly goal, rewards, features that are switched
// on. One component of the main menu keeps the last answer for everybody there:
//
//   co_await initialData->Refresh();
//   if (initialData->data) settings = initialData->data->settings;
#pragma once

#include <optional>

#include "engine/objects/Component.h"
#include "engine/tasks/Task.h"
#include "network/operations/BackendRecords.h"

class InitialData : public Component {
 public:
  using Data = GetInitialDataResponse::InitialData;

  std::optional<Data> data;  // none before the first answer, and after one that failed
  bool errorRefreshing = false;

  // Waits for a signed-in child. A guest has nothing on the backend: nothing changes. Never throws.
  Task<void> Refresh();

  void Awake() override;
};

// For scenes that developers open directly: signs in the test user when nobody is signed in.
class GetUserData : public Component {
 public:
  Routine UpdateUserData();
};
