// Opens the real main menu with the real content, for a child who is already signed in.
#pragma once

#include <gmock/gmock.h>

#include "core/BuildSettings.h"
#include "engine/ui/View.h"
#include "login/LoginTest.h"
#include "state/UserManager.h"
#include "ui/dialogs/ChoiceModal.h"

class MenuChild : public LoginTest {
 protected:
  void OpenMenu(const std::string& product, std::optional<Student> child = {}) {
    app.reset();
    RemoteConfigManager::isRemoteConfigInitialized = false;
    app.emplace(AppOptions{
        .product = product, .dataFolder = device.emplace().path, .firstScene = "MainMenu", .whenSignedIn = [child] {
          BuildSettings::Instance->disableWalkthroughs = true;
          if (child) UserManager::InitialiseParentAndStudent({}, child);
          Set("countryCode", "eng", "universal");
        }});
    app->Wait(1);
    WaitForLoad();
    for (const Ref<ChoiceModal>& prompt : Stage::Scene().GetAllInSubtree<ChoiceModal>()) prompt->ClosePopup(false);
  }
  ~MenuChild() { app.reset(); }

  void TapInDrawer(const std::string& button) {
    app->Get<View>("drawer")->Show();
    app->Wait(0.6);
    Tap(button);
  }
  static void Set(const char* member, const Json& value, StateSection section = productSection) {
    State::SetJsonProperty(member, value, section);
  }
  static Json Parse(std::string text) {
    std::ranges::replace(text, '\'', '"');
    return Json::Parse(text);
  }
  // Returns the text of all visible labels below the object, joined by "|".
  static std::string TextsOn(const Ref<SceneObject>& object) {
    std::string texts;
    for (const Ref<Text>& label : object->GetAllInSubtree<Text>()) {
      if (!label->IsEnabled()) continue;
      if (!texts.empty()) texts += "|";
      texts += label->GetText();
    }
    return texts;
  }

 private:
  std::optional<TemporaryFolder> device;
};
