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
  const bool losesWork = UserManager::LearnsWithoutAccount();
  message->SetText(losesWork ? Terms::messageLogOutLosesWork() : Terms::messageDeviceOffline());
  explanationPopup->SetPosition(offlineFlagButton->object->Position());
  explanationPopup->SetActive(true);
}

void OfflineFlag::CloseExplanation() { explanationPopup->SetActive(false); }

// --- What the scene allows

static bool IsInternetAvailable() { return NetworkManager::Instance && NetworkManager::Instance->internetIsAvailable; }

void OfflineFlag::SetThemeFromSceneName(const std::string& sceneName) {
  const bool showsFlag = std::ranges::count(scenesToShow, sceneName) > 0;
  SetTheme(sceneName == "MainMenu" ? ColourScheme::LearningZone : ColourScheme::General);
  SetHideFlagIfOffline(!showsFlag);
}

void OfflineFlag::SetHideFlagIfOffline(bool flagShouldHide) {
  hideFlagIfOffline = flagShouldHide;
  if (flagShouldHide) SetVisibleImmediately(false);
  else if (!IsInternetAvailable()) Show();
}

// --- Appearance

// `namesEnvironment` is true if the flag shows the backend's environment, and false if it says that the app is offline.
static Color OfflineBadgeColour(bool isLearningZone, bool namesEnvironment) {
  if (isLearningZone) return namesEnvironment ? BrandColor::DarkBlue : BrandColor::Red;
  return namesEnvironment ? BrandColor::SetSaturation(BrandColor::DarkBlue, 0.5f) : Color(0.945f, 0.686f, 0.686f);
}

struct OfflineFlagTheme {
  Color content;  // for the text and the icon
  bool hasShadow;
  Vec2 position;  // relative to the corner
};

void OfflineFlag::SetTheme(ColourScheme colourScheme) {
  const OfflineFlagTheme learningZone = {.content = Palette::surface, .hasShadow = true, .position = {-260, -115}};
  const OfflineFlagTheme general = {.content = Palette::text, .hasShadow = false, .position = {-200, -80}};
  const bool isLearningZone = colourScheme == ColourScheme::LearningZone;
  const OfflineFlagTheme& theme = isLearningZone ? learningZone : general;

  const bool namesEnvironment = BuildSettings::Instance->enableAccessCodes && IsInternetAvailable();
  iconBackground->SetColor({1, 1, 1, 0});  // invisible, because it only holds the icon in its place
  badge->SetColor(OfflineBadgeColour(isLearningZone, namesEnvironment));

  label->SetColor(theme.content);
  icon->SetColor(theme.content);
  shadow->SetEnabled(theme.hasShadow);
  offlineFlagButton->object->SetAnchoredPosition(theme.position);
}

void OfflineFlag::SetFlagText(const std::string& text) {
  SetThemeFromSceneName(Scenes::Active());
  label->SetText(text);
  LayoutNow(*offlineFlagButton->object);
}
