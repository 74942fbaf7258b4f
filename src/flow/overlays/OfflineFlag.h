// The badge that says that the app works offline. The backend client shows and hides it; each scene decides whether and
// how it may be seen. In builds with access codes it names the backend's environment while online.
#pragma once

#include <string>
#include <vector>

#include "engine/drawing/graphics/Effects.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/drawing/graphics/UIRoundedRect.h"
#include "engine/text/Text.h"
#include "engine/tweens/Tween.h"

class OfflineFlag : public Component {
 public:
  static Ref<OfflineFlag> Instance;
  enum class ColourScheme { LearningZone, General };

  Ref<SceneObject> corner;  // where it lies: hidden while a dialog is open, or it would cover a part of that
  Ref<Group> offlineFlagButton;
  Ref<UIRoundedRect> badge;  // its background
  Ref<Shadow> shadow;
  Ref<Text> label;
  Ref<Image> iconBackground, icon;
  Ref<SceneObject> explanationPopup;
  Ref<Text> message;               // on it
  bool hideFlagIfOffline = false;  // the scene must not show it
  std::vector<std::string> scenesToShow = {"Login", "MainMenu", "Results", "ResultsBaseline"};

  void Show();
  void Hide(bool instantHide);
  void SetFlagText(const std::string& text);
  void SetTheme(ColourScheme colourScheme);
  void SetThemeFromSceneName(const std::string& sceneName);
  void SetHideFlagIfOffline(bool flagShouldHide);
  void OfflineButtonOnClick();  // explains what it means
  void CloseExplanation();

  void Awake() override;
  void Update() override;

  FIELDS(corner, offlineFlagButton, badge, shadow, label, iconBackground, icon, explanationPopup, message)
  ACTIONS(OfflineButtonOnClick, CloseExplanation)

 private:
  bool isWanted = false;  // as last asked for, whatever the scene allows

  Tween FadeTo(float opacity);
  void ShowAtOnce(bool shown);
};
