#include <sys/stat.h>

#include "FlowTest.h"
#include "engine/input/Pointer.h"
#include "engine/scenes/Siblings.h"
#include "engine/storage/Files.h"
#include "engine/tasks/Waits.h"
#include "flow/FlowConnections.h"
#include "flow/menu/MainMenuNavigation.h"
#include "flow/menu/MainMenuView.h"
#include "flow/overlays/MessagePopup.h"
#include "flow/overlays/ProductLogo.h"
#include "flow/session/InitialData.h"

class CountingView : public MainMenuView {
 public:
  static inline int loads = 0;
  Task<void> OnLoad() override {
    ++loads;
    co_await Seconds(0.5);
  }
};
COMPONENT(CountingView)

class MainMenuTest : public FlowTest {
 protected:
  MainMenuTest() {
    SignIn(Sam());
    GoTo("MainMenu");
    AppHooks::SignUpViewIsRequired = [] { return false; };
    menu = Stage::Scene().GetInSubtree<MainMenuNavigation>();
  }
  ~MainMenuTest() {
    AppHooks::SignUpViewIsRequired = [] { return false; };
  }

  std::vector<std::string> ShownViews() {
    std::vector<std::string> shown;
    for (const auto& view : app->Find("views")->Children())
      if (view->ActiveSelf()) shown.push_back(view->name);
    return shown;
  }
  void OpenDrawer() {
    app->Tap("LearnView/mainMenuButton");
    app->Wait(0.6);
  }

  Ref<MainMenuNavigation> menu;
};

using Names = std::vector<std::string>;

TEST_F(MainMenuTest, DrawerOpensTheViews) {
  EXPECT_TRUE(menu->navigationLoaded);
  EXPECT_EQ(ShownViews(), Names{"LearnView"});
  EXPECT_EQ(menu->studentNameText->GetText(), "Sam");

  OpenDrawer();
  app->Tap("settingsMenuButton");
  app->Wait(0.6);
  EXPECT_EQ(ShownViews(), Names{"SettingsView"});
  EXPECT_TRUE(menu->settingsMenuButton->object->Find("highlight")->ActiveSelf());
  EXPECT_FALSE(menu->learnMenuButton->object->Find("highlight")->ActiveSelf());
  EXPECT_FALSE(menu->drawer->object->IsActive());
  EXPECT_THAT(AnalyticsService::Events(),
              testing::Contains(AnalyticsService::Event{"select_content", {{"content_type", "Settings"}}}));
}

TEST_F(MainMenuTest, RequiredSignUpComesBeforeTheSettings) {
  bool isSignUpOpen = false;
  AppHooks::SignUpViewIsRequired = [] { return true; };
  AppHooks::ShowNextSignUpViewIfRequired = [&] { isSignUpOpen = true; };
  OpenDrawer();
  NetworkManager::Instance->internetIsAvailable = true;
  app->Tap("settingsMenuButton");
  app->Wait(0.6);
  EXPECT_TRUE(isSignUpOpen);
  EXPECT_EQ(ShownViews(), Names{"LearnView"});
  EXPECT_TRUE(menu->learnMenuButton->object->Find("highlight")->ActiveSelf());

  UserManager::student->class_id = 41;  // school pupils don't have to sign up
  menu->ShowView(menu->settingsView);
  app->Wait(0.6);
  EXPECT_EQ(ShownViews(), Names{"SettingsView"});
  AppHooks::ShowNextSignUpViewIfRequired = [] {};
}

// The overlay next to the drawer starts to take taps once it has faded in. If the drawer has been closed by then, the
// overlay would block the screen.
TEST_F(MainMenuTest, QuicklyClosedDrawerDoesntBlockTouches) {
  app->Tap("LearnView/mainMenuButton");
  app->Wait(0.1);
  menu->drawer->Hide();
  app->Wait(1);
  EXPECT_FALSE(menu->overlayButton->IsPressable());

  OpenDrawer();
  EXPECT_TRUE(menu->drawer->IsVisible());
  app->TapAt({1700, 300});
  app->Wait(0.6);
  EXPECT_TRUE(menu->drawer->IsHidden());
}

TEST_F(MainMenuTest, ViewOnlyLoadsOnceAtATime) {
  CountingView::loads = 0;
  auto view = app->Find("GamesView")->Add<CountingView>();
  view->Load();
  view->Load();
  app->Wait(1);
  view->Load();
  EXPECT_EQ(CountingView::loads, 1);

  view->loaded = false;
  view->Load();
  EXPECT_EQ(CountingView::loads, 2);
}

static Task<void> AnswerSlowly() { co_await Seconds(5); }

TEST_F(MainMenuTest, TheMenuIsNotEmptyWhileTheGamesWaitForTheBackend) {
  AppHooks::RefreshInitialData = AnswerSlowly;
  SceneParameters::LoadScene("MainMenu", {.viewToShow = "games"});
  app->Wait(3);
  AppHooks::RefreshInitialData = [] { return Task<void>(); };
  EXPECT_TRUE(app->Find("loadingPlaceholder")->IsActive());
  app->Wait(4);
  EXPECT_FALSE(app->Find("loadingPlaceholder")->IsActive());
  EXPECT_EQ(ShownViews(), Names{"GamesView"});
}

TEST_F(MainMenuTest, SignUpOnlyContinuesAfterAGameOnlineAndWithoutAClass) {
  int signUps = 0;
  AppHooks::ShowNextSignUpViewIfRequired = [&] { ++signUps; };
  auto comeBackFromGame = [&] {
    SceneParameters::LoadScene("MainMenu", {.viewToShow = "games"});
    app->Wait(4);
  };
  UserManager::student->class_id = 41;
  comeBackFromGame();
  EXPECT_EQ(signUps, 0);
  EXPECT_EQ(ShownViews(), Names{"GamesView"});

  UserManager::student->class_id.reset();
  NetworkManager::Instance->internetIsAvailable = true;
  comeBackFromGame();
  EXPECT_EQ(signUps, 1);

  NetworkManager::Instance->internetIsAvailable = false;
  comeBackFromGame();
  EXPECT_EQ(signUps, 1);
  AppHooks::ShowNextSignUpViewIfRequired = [] {};
}

// --- Switching to another product

TEST_F(MainMenuTest, DoubleTapOnAProductDoesntReachTheLearningZone) {
  OpenDrawer();
  app->Tap("switchAppButton");
  app->Wait(1);
  app->Tap("appButtonsContainer/english");
  EXPECT_FALSE(app->Find("switchAppModal")->IsActive());
  EXPECT_TRUE(Input::IgnoresPressAt(Input::PointerPosition()));
}

// Creates a program that stores the link it's opened with in a file. The file appears once it's complete.
static void WriteProgramThatStoresItsLink(const std::filesystem::path& program, const std::string& linkFile) {
  const std::string script = fmt::format("#!/bin/sh\nprintf %s \"$LAUNCH_LINK\" > {0}.new\nmv {0}.new {0}\n", linkFile);
  ASSERT_TRUE(Files::Write(program, script));
  chmod(program.c_str(), 0700);
}

TEST_F(MainMenuTest, UserIsOnlyPassedOnToOurOtherProduct) {
  const std::filesystem::path linkFile = folder.path / "link";
  WriteProgramThatStoresItsLink(folder.path / "kelvraenglish", linkFile);
  Siblings::OverrideProgramFolder(folder.path);
  UserManager::student->username = "a&b=c";
  menu->SwitchApp("english");
  for (int i = 0; i < 500 && !std::filesystem::exists(linkFile); ++i) usleep(10000);
  EXPECT_EQ(Files::Read(linkFile).value_or(""),
            "com.tovrik.kelvraenglish://switchapp?user_type=student&username=a%26b%3Dc&api_token=token-101");
  EXPECT_EQ(Platform::lastOpenedUrl.find("token-101"), std::string::npos);

  menu->SwitchApp("spell");
  EXPECT_EQ(Platform::lastOpenedUrl, "market://details?id=com.tovrik.kelvraspell");
}

// --- The message popup, and the character

TEST_F(MainMenuTest, MessageClosesBeforeItsActionRuns) {
  auto popup = Instantiate<MessagePopup>({"flow/MessagePopup"}, &Stage::Scene());
  popup->Initialise();
  EXPECT_FALSE(popup->object->IsActive());
  bool wasOpen = true;
  popup->onPress = {popup.Get(), [&] { wasOpen = popup->object->IsActive(); }};
  popup->DisplayMessage("Well done!");
  app->Frame();
  app->Tap("MessagePopup/card/button");
  EXPECT_FALSE(wasOpen);
}

TEST_F(MainMenuTest, LogoGetsAngryIfHurtAgain) {
  auto logo = Instantiate<ProductLogo>({"flow/ProductLogo"}, &Stage::Scene());
  auto face = [&] { return logo->face->GetPicture(); };
  app->Frame();
  for (const auto& [times, faceAfterwards] : {std::pair(1, logo->sad), {2, logo->angry}}) {
    for (int i = 0; i < times; ++i) {
      logo->SetToHurt();
      app->Wait(0.5);
    }
    EXPECT_EQ(face(), logo->hurt);
    EXPECT_FALSE(logo->pupils[0]->ActiveSelf());
    app->Wait(2);
    EXPECT_EQ(face(), faceAfterwards);
    app->Wait(4.5);
    EXPECT_FALSE(logo->isHurt);
  }

  logo->isTalking = true;
  logo->SetToHurt();
  EXPECT_FALSE(logo->isHurt) << "it goes on talking";
}

TEST_F(MainMenuTest, TestUserDoesntReplaceASignedInChild) {
  Student stored = Sam();
  StudentDAO::Instance->InsertOrUpdateStudent(stored, false);
  SignIn({.id = 102, .username = "ann1", .first_name = "Ann"});
  SceneObject::Create("testUser", &Stage::Scene())->Add<GetUserData>()->UpdateUserData();
  app->Wait(0.5);
  EXPECT_EQ(UserManager::student->id, 102);
}
