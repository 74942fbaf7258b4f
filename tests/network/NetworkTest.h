// Runs an app with a backend client, a signed-in child, and a backend.
#pragma once

#include "core/BuildSettings.h"
#include "engine/scenes/Platform.h"
#include "engine/scenes/Scenes.h"
#include "engine/storage/DataFolder.h"
#include "engine/storage/StoredSettings.h"
#include "engine/values/Clock.h"
#include "engine/values/Log.h"
#include "engine/web/WebRequest.h"
#include "network/NetworkManager.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "support/AppDriver.h"
#include "support/Finish.h"
#include "support/TemporaryFolder.h"
#include "support/backend/TestBackend.h"

class NetworkTest : public testing::Test {
 protected:
  NetworkTest() {
    Platform::OverrideReachability(Platform::Reachability::Lan);
    Clock::SetUtc(MakeDateTime(2026, 1, 5, 9));
    DataFolder::Use(folder.path);
    StoredSettings::Load();
    *BuildSettings::Instance = BuildSettings::Read("content/settings/kelvramaths-release.json");
    backend.emplace();
    StartApp();
    SignIn(101);
  }
  ~NetworkTest() {
    EndApp();
    backend.reset();
    *BuildSettings::Instance = settingsBefore;
    DataFolder::Use("");
    StoredSettings::Load();
    Clock::Reset();
    Platform::ResetReachability();
  }

  void StartApp() {
    app.emplace();
    InstantiateLasting({"network/NetworkManager"});
    app->Wait(0.1);
  }
  void EndApp() {
    UserManager::student.reset();
    CurrentStateManager::currentState = {};
    app.reset();
  }

  void SignIn(int id) {
    Student student;
    student.id = id;
    student.username = "child" + std::to_string(id);
    student.api_token = "token-" + std::to_string(id);
    UserManager::student = student;
    CurrentStateManager::currentState = Json::Object();
  }

  NetworkManager& Client() { return *NetworkManager::Instance; }

  TemporaryFolder folder;
  BuildSettings settingsBefore = *BuildSettings::Instance;
  std::optional<TestBackend> backend;
  std::optional<AppDriver> app;
};
