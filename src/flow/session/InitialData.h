// Loads what the backend knows about the signed-in child: the placement, the weekly goal, rewards and enabled features.
// A single component in the main menu keeps the latest reply for everything else there:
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

  std::optional<Data> data;  // null before the first reply and after a failed one
  bool errorRefreshing = false;

  // Waits until a child is signed in. Does nothing for guests, because the backend doesn't know them. Never throws.
  Task<void> Refresh();

  void Awake() override;
};

// For scenes that developers open directly: signs in the test user if nobody is signed in.
class GetUserData : public Component {
 public:
  Routine UpdateUserData();
};
