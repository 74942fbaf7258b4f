// Signs a child in and opens the settings, including the tabs that ask for the parent's PIN.
#pragma once

#include "flow/menu/MainMenuNavigation.h"
#include "login/LoginTest.h"
#include "login/signin/LoginStudent.h"
#include "settings/child/ChildDetails.h"

class SettingsTabsFixture : public LoginTest {
 protected:
  static constexpr int samsId = 101;
  Ref<MainMenuNavigation> menu;
  Ref<ChildDetails> child;

  // Signs the child in, and opens the settings.
  void Visit(const std::string& product, const std::string& user = "sam7", const std::string& password = "apples") {
    GoOnline();
    Open(product);
    const auto login = app->Get<LoginStudent>("studentLoginView");
    login->studentLoginView->Show(false);
    login->username->inputField->SetText(user);
    login->password->inputField->SetText(password);
    login->StudentLoginOnClick();
    app->Wait(0.1);
    State::SetJsonProperty(StateKeys::countryCode, "eng");
    WaitForLoad();
    menu = app->Find("views")->GetInParents<MainMenuNavigation>();
    child = app->Get<ChildDetails>("childPanel");
    app->Find("signUp")->SetActive(false);  // it would ask a pupil for a parent's account
    menu->OpenSettings();
    app->Wait(1);
  }
  // Opens a tab that asks for the parent's PIN.
  void OpenLocked(const std::string& tab) {
    Tap(tab);
    app->Wait(3);
    PassCheck(*child->pinModalManager->pinModal, "1234");
  }
  void PassCheck(auto& dialog, const std::string& digits) {
    dialog.boxes->BeginTyping();
    app->Type(digits);
    app->Tap(dialog.primaryButton);
    app->Wait(3);
  }
  void Replace(const Ref<TextField>& field, const std::string& text) {
    field->Select(0, 100);
    field->Type(text);
  }
  // Closes the settings and opens them again.
  void ComeBack() {
    menu->OpenLearningZone();
    app->Wait(1);
    menu->OpenSettings();
    app->Wait(1);
  }
  bool IsShown(const std::string& name) { return app->Find(name)->IsActive(); }
  bool IsLocked(const std::string& tab) { return IsShown(tab + "/words/lockedIcon"); }
};
