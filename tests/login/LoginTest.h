// Runs the real app on its own device, from its launch. Tests can close it and open it again, and there's a second
// device. As on real devices, each product has its own data folder.
#pragma once

#include <gtest/gtest.h>

#include "core/Deployment.h"
#include "data/StudentDAO.h"
#include "engine/scenes/Platform.h"
#include "engine/scenes/Scenes.h"
#include "engine/storage/StoredSettings.h"
#include "engine/tasks/Waits.h"
#include "engine/text/Text.h"
#include "engine/values/Clock.h"
#include "login/accesscode/LoginKeyboard.h"
#include "network/NetworkManager.h"
#include "network/RemoteConfigManager.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "support/TemporaryFolder.h"
#include "support/WholeApp.h"
#include "support/backend/FakeBackend.h"

class LoginTest : public testing::Test {
 protected:
  using State = CurrentStateManager;
  static inline const std::string pupilsUsername = "studentLoginView/form/card/content/fields/username";
  static inline const std::string pupilsPassword = "studentLoginView/form/card/content/fields/password";
  // Many public networks answer every request with their own page until somebody has accepted their terms.
  static constexpr char networkLoginPage[] = "<html>Welcome to our hotel</html>";

  LoginTest() {
    Clock::SetUtc(MakeDateTime(2026, 3, 10, 15));
    Tasks::Step(WaitStep::Frame);  // the tasks' clock may still show the previous test's time
    Deployment::Get() = {};
    Deployment::Get().encryptionKey = "0123456789abcdef0123456789abcdef";
    Deployment::Get().encryptionIV = "fedcba9876543210";
    Platform::OverrideReachability(Platform::Reachability::None);
  }
  ~LoginTest() {
    app.reset();
    Deployment::Get().hasAccounts = true;
    Deployment::Get() = {};
    Platform::ResetReachability();
    Clock::Reset();
  }

  // Provides a backend from now on, even after the app is reopened.
  void GoOnline() {
    backend.emplace([](const std::string& fault) { ADD_FAILURE() << "wrong request: " << fault; });
    Deployment::Get() = Deployment::Get().WithDefaultHost(backend->Address().c_str());
  }

  void Open(const std::string& product = "maths", const std::string& link = "") {
    RemoteConfigManager::isRemoteConfigInitialized = false;
    Platform::ThisDevice().launchLink = link;
    app.emplace(AppOptions{.product = product, .dataFolder = devices[device].path / product});
    app->onFrame = onFrame;
    app->Wait(1);
    WaitForLoad();
  }
  // Opens a link while the app is in the background.
  void FollowLink(const std::string& link) {
    app->MoveToBackground();
    app->MoveToForeground(link);
    WaitForLoad();
  }
  void CloseFor(std::chrono::seconds time) {
    app.reset();
    Clock::Skip(time);
  }
  void TakeOtherDevice() {
    app.reset();
    device = 1 - device;
  }
  void TakeNewDevice() {
    app.reset();
    std::filesystem::remove_all(devices[device].path);
    std::filesystem::create_directories(devices[device].path);
  }

  void WaitForLoad() {
    for (int i = 0; i < 100 && (SceneParameters::sceneLoading || Scenes::Active() == "Splash"); ++i) app->Wait(0.1);
    app->Wait(4);  // until the loading overlay has gone
  }
  void Tap(const std::string& name) {
    app->Tap(name);
    app->Wait(0.5);
  }
  void Next() { Tap("signUp/baseView/form/nextButton"); }  // for the pages of the sign-up
  void TypeInto(const std::string& field, const std::string& text) {
    Tap(field + "/inputField");
    app->Type(text);
  }
  void FillInPupilLogin(const std::string& username, const std::string& password) {
    TypeInto(pupilsUsername, username);
    TypeInto(pupilsPassword, password);
  }
  void FillInParentLogin(const std::string& email, const std::string& password) {
    TypeInto("parentLoginView/form/card/content/fields/email", email);
    TypeInto("parentLoginView/form/card/content/fields/password", password);
  }
  // Taps these characters on the keyboard for access codes.
  void TapKeys(const std::string& characters) {
    const auto keyboard = app->Get<LoginKeyboard>("keyboard");
    auto labelOf = [](const Ref<Button>& key) { return key->object->GetInSubtree<Text>(true)->GetText(); };
    for (const char character : characters) {
      const auto key = std::ranges::find(keyboard->buttons, std::string(1, character), labelOf);
      ASSERT_NE(key, keyboard->buttons.end()) << character;
      app->Tap(*key);
    }
  }
  // Returns the child's state as it's stored on the device, which is what would be left if the app ended now.
  static Json Saved() { return Json::Parse(StudentDAO::Instance->GetStudentFromId(UserManager::student->id)->json); }
  std::string TextOf(const std::string& name) { return app->Get<Text>(name)->GetText(); }

  std::optional<FakeBackend> backend;
  std::optional<WholeApp> app;
  std::function<void()> onFrame;  // called after each frame of the apps that are opened from now on

 private:
  TemporaryFolder devices[2];
  int device = 0;
};
