#include "flow/menu/MainMenuNavigation.h"

#include "core/BuildSettings.h"
#include "engine/tweens/Tween.h"
#include "engine/values/Chars.h"
#include "flow/FlowConnections.h"
#include "flow/menu/MainMenuView.h"
#include "localisation/Terms.h"
#include "network/AnalyticsManager.h"
#include "network/NetworkManager.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(MainMenuNavigation)

void MainMenuNavigation::Awake() {
  buttonBackgrounds = drawer->object->GetAllInSubtree<SceneObject>(true);
  std::erase_if(buttonBackgrounds, [](const Ref<SceneObject>& child) { return child->name != "highlight"; });

  for (const Ref<View>& view : AllViews()) {
    const Ref<MainMenuView> content = view->object->Get<MainMenuView>();
    if (!content || !content->mainMenuButton) continue;
    auto openDrawer = [this] { drawer->Show(); };
    content->mainMenuButton->onClick.Add(this, [=, this] { content->ConfirmLeave({this, openDrawer}); });
  }
}

// --- The first view

void MainMenuNavigation::Start() { OpenFirstView(); }

// Hides rewards and the other apps from guests, because both need an account.
void MainMenuNavigation::UpdateAccountButtons() {
  const bool hasAccount = UserManager::HasAccount();
  const bool isInUS = CurrentStateManager::UserRegion() == Constants::Region::US;
  rewardsMenuButton->SetActive(hasAccount);
  switchAppButton->SetActive(switchAppModal && hasAccount && !isInUS);
}

Task<void> MainMenuNavigation::OpenFirstView() {
  UpdateStudentNameUI();
  UpdateAccountButtons();
  const bool opensGames = SceneParameters::viewToShow.contains("games") && gamesMenuButton;
  if (opensGames) co_await OpenGamesMenu();
  else learnMenuButton->Press();  // opens the learning zone

  // The learning zone's menu button is hidden until the menu is ready.
  const Ref<MainMenuView> learningZone = learnView->object->Get<MainMenuView>();
  if (learningZone && learningZone->mainMenuButton) learningZone->mainMenuButton->object->SetActive(true);
  sceneSelectorButton->object->SetActive(BuildSettings::Instance->enableSceneSelector);
  navigationLoaded = true;
}

static bool CanSignUp() {
  return UserManager::NoSchool() && NetworkManager::Instance && NetworkManager::Instance->internetIsAvailable;
}

bool MainMenuNavigation::MustSignUpFirst() { return CanSignUp() && AppHooks::SignUpViewIsRequired(); }

Task<void> MainMenuNavigation::OpenGamesMenu() {
  if (CanSignUp()) AppHooks::ShowNextSignUpViewIfRequired();  // covers the games, which open behind it
  if (UserManager::student) {
    co_await AppHooks::RefreshInitialData();
    co_await RefreshLockStatusOfButtons();
  }
  gamesMenuButton->GoToGamesMenu();
}

Task<void> MainMenuNavigation::RefreshAfterSignUp() {
  UpdateAccountButtons();
  if (auto learningZone = learnView->object->Get<MainMenuView>()) learningZone->loaded = false;
  if (settingsView->IsShown()) settingsView->onShow.Call();  // adds the tabs that need an account, and locks all tabs
  co_await RefreshCurrentView();
  co_await RefreshLockStatusOfButtons();  // friends need an account
}

void MainMenuNavigation::UpdateStudentNameUI() {
  const std::optional<std::string> name = UserManager::student ? UserManager::student->first_name : std::nullopt;
  studentNameText->SetText(name ? UserManager::DisplayName() : Terms::labelGuest());
}

// --- Views

std::vector<Ref<View>> MainMenuNavigation::AllViews() const {
  return {badgesRedesignView, badgesView, friendsView, gamesView, learnView, settingsView, starsView, rewardsView};
}

bool MainMenuNavigation::ShowView(Ref<View> viewToShow) {
  const bool needsAccount = viewToShow == settingsView || viewToShow == friendsView;
  if (needsAccount && MustSignUpFirst()) {
    AppHooks::ShowNextSignUpViewIfRequired();
    return false;
  }

  AnalyticsManager::LogEvent("select_content", "content_type", Chars::ReplaceAll(viewToShow->object->name, "View", ""));
  loadingPlaceholder->SetActive(false);
  for (const Ref<View>& view : AllViews()) view->Hide();
  viewToShow->Show();
  return true;
}

void MainMenuNavigation::ActivateButtonBackground(Ref<SceneObject> activeBackground) {
  for (const Ref<SceneObject>& background : buttonBackgrounds) background->SetActive(background == activeBackground);
}

void MainMenuNavigation::OpenView(const Ref<View>& view, const Ref<Button>& menuButton) {
  const bool isShown = ShowView(view);
  if (!isShown) return;
  ActivateButtonBackground(menuButton->object->Find("highlight"));
  if (auto content = view->object->Get<MainMenuView>()) content->Load();
}

Task<void> MainMenuNavigation::RefreshLockStatusOfButtons() {
  if (friendsMenuButton) co_await friendsMenuButton->Refresh();
  if (gamesMenuButton) co_await gamesMenuButton->Refresh();
  if (starsMenuButton) co_await starsMenuButton->Refresh();
}

Task<void> MainMenuNavigation::RefreshCurrentView() {
  Ref<MainMenuView> content;
  for (const Ref<View>& view : AllViews())
    if (view->IsShown()) content = view->object->Get<MainMenuView>();
  if (!content) co_return;
  content->loaded = false;  // leave this false, so that the next Load starts again
  co_await content->OnLoad();
}

// --- The drawer

void MainMenuNavigation::DrawerOnOpen() {
  AnalyticsManager::LogEvent("lz_menu_open");
  // Check the connection for guests, because nothing else does while they use the app, and the menu's entries
  // depend on it.
  if (NetworkManager::Instance && AppHooks::SignUpViewIsRequired())
    NetworkManager::Instance->CheckInternetConnection(/*forceCheck=*/true);
  overlayCanvasGroup->catchesTouches = true;
  FadeOverlayTo(1).Then(this, [this] { overlayButton->SetPressable(true); });
}

void MainMenuNavigation::DrawerOnClose() {
  AnalyticsManager::LogEvent("lz_menu_close");
  overlayCanvasGroup->catchesTouches = false;
  overlayButton->SetPressable(false);
  FadeOverlayTo(0);
}

// Stops an opening fade first, because its end would enable the overlay's button again.
Tween MainMenuNavigation::FadeOverlayTo(float opacity) {
  Tweens::StopTweensOf(*overlayCanvasGroup);
  return Tweens::Number(*overlayCanvasGroup, overlayCanvasGroup->Opacity(), opacity, fadeDuration,
                        [this](float value) { overlayCanvasGroup->SetOpacity(value); });
}

void MainMenuNavigation::SceneSelectorButtonOnClick() { SceneParameters::LoadScene("SceneSelector"); }
