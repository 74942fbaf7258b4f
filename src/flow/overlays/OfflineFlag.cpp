#include "flow/overlays/OfflineFlag.h"

#include <algorithm>

#include "core/BuildSettings.h"
#include "core/Deployment.h"
#include "core/colours/BrandColor.h"
#include "core/colours/Palette.h"
#include "engine/scenes/Scenes.h"
#include "engine/tweens/Tween.h"
#include "engine/ui/Layout.h"
#include "localisation/Terms.h"
#include "localisation/terms/login.h"
#include "network/NetworkManager.h"
#include "state/UserManager.h"
#include "ui/dialogs/ModalBackdrop.h"

COMPONENT(OfflineFlag)

Ref<OfflineFlag> OfflineFlag::Instance;

void OfflineFlag::Awake() {
  if (Instance) return Destroy(*object);
  Instance = this;
  explanationPopup->SetActive(false);
  // Show or hide the flag again, because loading the scene may have stopped a fade halfway.
  Scenes::loaded.Add(this, [this](const std::string& scene) {
    SetThemeFromSceneName(scene);
    SetVisibleImmediately(isWanted && !hideFlagIfOffline);
  });
}

void OfflineFlag::Update() { corner->SetActive(!ModalBackdrop::Any()); }

// --- Showing

void OfflineFlag::Show() {
  isWanted = Deployment::Get().hasAccounts;  // without accounts, the app doesn't need a network
  if (!isWanted || hideFlagIfOffline) return;
  offlineFlagButton->object->SetActive(true);
  FadeTo(1);
}

void OfflineFlag::Hide(bool instantHide) {
  isWanted = false;
  if (instantHide) return SetVisibleImmediately(false);
  FadeTo(0).Then(this, [this] { SetVisibleImmediately(false); });
}

Tween OfflineFlag::FadeTo(float opacity) {
  Tweens::StopTweensOf(*offlineFlagButton);
  return Tweens::Number(*offlineFlagButton, offlineFlagButton->Opacity(), opacity, 0.3f,
                        [this](float value) { offlineFlagButton->SetOpacity(value); });
}

void OfflineFlag::SetVisibleImmediately(bool shown) {
  Tweens::StopTweensOf(*offlineFlagButton);
  offlineFlagButton->SetOpacity(shown ? 1 : 0);
  offlineFlagButton->object->SetActive(shown);
  if (!shown) explanationPopup->SetActive(false);
}

void OfflineFlag::OfflineButtonOnClick() {
  message->SetText(UserManager::LearnsWithoutAccount() ? Terms::messageLogOutLosesWork()
                                                       : Terms::messageDeviceOffline());
  explanationPopup->SetPosition(offlineFlagButton->object->Position());
  explanationPopup->SetActive(true);
}

void OfflineFlag::CloseExplanation() { explanationPopup->SetActive(false); }

// --- What the scene allows

static bool IsInternetAvailable() { return NetworkManager::Instance && NetworkManager::Instance->internetIsAvailable; }

void OfflineFlag::SetThemeFromSceneName(const std::string& sceneName) {
  SetTheme(sceneName == "MainMenu" ? ColourScheme::LearningZone : ColourScheme::General);
  SetHideFlagIfOffline(std::ranges::find(scenesToShow, sceneName) == scenesToShow.end());
}

void OfflineFlag::SetHideFlagIfOffline(bool flagShouldHide) {
  hideFlagIfOffline = flagShouldHide;
  if (flagShouldHide) SetVisibleImmediately(false);
  else if (!IsInternetAvailable()) Show();
}

// --- Appearance

void OfflineFlag::SetTheme(ColourScheme colourScheme) {
  const bool namesEnvironment = BuildSettings::Instance->enableAccessCodes && IsInternetAvailable();
  const bool isLearningZone = colourScheme == ColourScheme::LearningZone;
  iconBackground->SetColor({1, 1, 1, 0});
  if (isLearningZone) badge->SetColor(namesEnvironment ? BrandColor::DarkBlue : BrandColor::Red);
  else
    badge->SetColor(namesEnvironment ? BrandColor::SetSaturation(BrandColor::DarkBlue, 0.5f)
                                     : Color(0.945f, 0.686f, 0.686f));
  const Color content = isLearningZone ? Palette::surface : Palette::text;
  label->SetColor(content);
  icon->SetColor(content);
  shadow->SetEnabled(isLearningZone);
  offlineFlagButton->object->SetAnchoredPosition(isLearningZone ? Vec2(-260, -115) : Vec2(-200, -80));
}

void OfflineFlag::SetFlagText(const std::string& text) {
  SetThemeFromSceneName(Scenes::Active());
  label->SetText(text);
  LayoutNow(*offlineFlagButton->object);
}
