// The frame of the main menu: the drawer with its buttons, and the views that they open. It's on the scene's root
// object, so that every view and button can find it:
//
//   auto menu = object->GetInParents<MainMenuNavigation>();
//   menu->ShowView(menu->starsView);
//   menu->ActivateButtonBackground(highlight);
#pragma once

#include <string>
#include <vector>

#include "engine/drawing/graphics/Group.h"
#include "engine/tasks/Task.h"
#include "engine/text/Text.h"
#include "engine/tweens/Tween.h"
#include "engine/ui/Drawer.h"
#include "engine/widgets/Button.h"
#include "ui/adultcheck/PinModalManager.h"
#include "ui/dialogs/ChoiceModal.h"

// A drawer button that may be locked or hidden: friends, games, stars.
class LockableMenuButton {
 public:
  virtual ~LockableMenuButton() = default;
  virtual Task<void> Refresh() = 0;
};
class GamesMenuOpener : public LockableMenuButton {
 public:
  virtual void GoToGamesMenu() = 0;  // shows, loads and highlights the games menu
};

class MainMenuNavigation : public Component {
 public:
  static constexpr float fadeDuration = 0.5f;

  Ref<Drawer> drawer;
  Ref<Button> overlayButton;  // dims the view behind the open drawer
  Ref<Group> overlayCanvasGroup;
  Ref<Button> badgesMenuButton, learnMenuButton, settingsMenuButton, sceneSelectorButton;
  OptionalRef<LockableMenuButton> friendsMenuButton, starsMenuButton;
  OptionalRef<GamesMenuOpener> gamesMenuButton;
  Ref<SceneObject> rewardsMenuButton, switchAppButton;
  OptionalRef<ChoiceModal> switchAppModal;
  std::vector<Ref<SceneObject>> buttonBackgrounds;  // all objects named "highlight" in the drawer
  Ref<Text> studentNameText;
  Ref<View> badgesView, badgesRedesignView, friendsView, gamesView, learnView, settingsView, starsView, rewardsView;
  Ref<SceneObject> loadingPlaceholder;  // shown until the first view opens
  Ref<ChoiceModal> choiceModal;
  Ref<PinModalManager> pinModalManager;  // the adult checks for all views
  Ref<ParentalGate> parentalGate;
  bool navigationLoaded = false;

  // If a step of the sign-up must come first, shows that step, keeps the current view and returns false.
  bool ShowView(Ref<View> viewToShow);
  // Returns true if a step of the sign-up is missing. Returns false for school pupils, because they don't need a
  // parent, and if the app is offline, because nobody can finish the sign-up then.
  static bool MustSignUpFirst();
  void ActivateButtonBackground(Ref<SceneObject> activeBackground);
  // These show the view, highlight its button and load its content.
  void OpenLearningZone() { OpenView(learnView, learnMenuButton); }
  void OpenSettings() { OpenView(settingsView, settingsMenuButton); }
  Task<void> RefreshLockStatusOfButtons();
  Task<void> RefreshCurrentView();  // loads the visible view's content again
  void UpdateStudentNameUI();
  Task<void>
  RefreshAfterSignUp();  // adds what a guest gets by signing up: the other apps, assignments and unlocked pages

  void DrawerOnOpen();
  void DrawerOnClose();
  void SceneSelectorButtonOnClick();
  // Opens another of our apps: "maths", "english", "tables" or "spell" (SwitchApp.cpp)
  void SwitchApp(const std::string& subject);

  void Awake() override;
  void Start() override;

  FIELDS(drawer, overlayButton, overlayCanvasGroup, badgesMenuButton, learnMenuButton, settingsMenuButton,
         sceneSelectorButton, friendsMenuButton, starsMenuButton, gamesMenuButton, rewardsMenuButton, switchAppButton,
         switchAppModal, studentNameText, badgesView, badgesRedesignView, friendsView, gamesView, learnView,
         settingsView, starsView, rewardsView, loadingPlaceholder, choiceModal, pinModalManager, parentalGate)
  ACTIONS(OpenLearningZone, OpenSettings, RefreshCurrentView, DrawerOnOpen, DrawerOnClose, SceneSelectorButtonOnClick,
          SwitchApp)

 private:
  std::vector<Ref<View>> AllViews() const;
  Task<void> OpenFirstView();
  Task<void> OpenGamesMenu();
  void UpdateAccountButtons();
  void OpenView(const Ref<View>& view, const Ref<Button>& menuButton);
  Tween FadeOverlayTo(float opacity);
  void OfferToInstall(std::string storePage);
};
