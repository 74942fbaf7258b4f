// Runs the app on the login scene, offline, with nobody signed in.
#pragma once

#include <gmock/gmock.h>

#include "core/BuildSettings.h"
#include "data/StudentDAO.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/Platform.h"
#include "engine/scenes/Scenes.h"
#include "engine/storage/StoredSettings.h"
#include "engine/values/Clock.h"
#include "flow/AppDelegate.h"
#include "flow/FlowConnections.h"
#include "flow/ProcessDeepLinkManager.h"
#include "flow/overlays/LoadingIndicator.h"
#include "flow/overlays/OfflineFlag.h"
#include "network/AnalyticsManager.h"
#include "network/NetworkManager.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "support/TemporaryFolder.h"
#include "support/WholeApp.h"

class FlowTest : public testing::Test {
 protected:
  explicit FlowTest(AppOptions options = {}) {
    Clock::SetUtc(MakeDateTime(2026, 1, 5, 9));
    Platform::OverrideReachability(Platform::Reachability::None);
    options.dataFolder = folder.path;
    app.emplace(options);
    app->EmptyScenesExcept({"Splash", "MainMenu", "SceneSelector"});
    app->Replace("learningzone/LearningZone", "flow/ZoneWithoutAPath");
    AppHooks::SignUpViewIsRequired = [] { return false; };
    AppHooks::ShowNextSignUpViewIfRequired = [] {};
    app->Wait(5);
    AnalyticsService::Reset();
  }
  ~FlowTest() {
    app.reset();
    Clock::Reset();
    Platform::ResetReachability();
  }

  static Parent Pat() {
    return {.id = 201, .email = "pat@example.org", .first_name = "Pat", .family_id = 11, .api_token = "token-201"};
  }
  static Student Sam() {
    return {.id = 101, .username = "sam7", .first_name = "Sam", .api_token = "token-101", .family_id = 11};
  }
  static void SignIn(Student student, const std::string& loginState = "student") {
    UserManager::student = student;
    CurrentStateManager::currentState = CurrentStateManager::GenerateNewCurrentState();
    CurrentStateManager::SetJsonProperty("countryCode", "eng", "universal");  // or the menu would ask for the country
    StoredSettings::SetText("loginState", loginState);
  }
  void GoTo(const std::string& scene) {
    SceneParameters::LoadScene(scene);
    app->Wait(4);
  }

  TemporaryFolder folder;
  std::optional<WholeApp> app;
};
