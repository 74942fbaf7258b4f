#include "learningzone/SwitchApp.h"

#include "core/BuildSettings.h"
#include "core/Util.h"
#include "localisation/ILocalizationManager.h"
#include "network/AnalyticsManager.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(SwitchApp)

void SwitchApp::Awake() {
  for (const Ref<SceneObject>& button : appButtonsContainer->Children()) {
    const int product = button->SiblingIndex() + 1;
    button->GetInSubtree<Text>()->SetText(Util::GetProductNameFromID(product, CurrentStateManager::UserRegion()));
    if (product == BuildSettings::Instance->productId) button->SetActive(false);
  }
}

void SwitchApp::ShowPopup() { Open(); }

void SwitchApp::OnEnable() {
  ChoiceModal::OnEnable();
  languageNote->SetActive(!ILocalizationManager::CurrentLanguage().starts_with("en"));
  AnalyticsManager::LogEvent("switch_app_open");
}

void SwitchApp::CloseButtonPressed() {
  ChoiceModal::CloseButtonPressed();
  AnalyticsManager::LogEvent("switch_app_close_button");
}

void SwitchApp::BackgroundPressed() {
  ChoiceModal::BackgroundPressed();
  AnalyticsManager::LogEvent("switch_app_close_overlay");
}
