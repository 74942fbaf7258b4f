#include "data/QuestionDAO.h"
#include "games/NumberGameTest.h"
#include "localisation/Terms.h"
#include "login/signin/LoginStudent.h"
#include "scheduling/today/LearningZoneManager.h"
#include "ui/adultcheck/PinModalManager.h"

namespace {

class MenuOfGames : public NumberGameTest {
 protected:
  static constexpr int tooManyStars = 201;  // for one day

  void GoOffline() {
    NetworkManager::Instance->internetIsAvailable = false;
    BuildSettings::Instance->forceOfflineWorking = true;
  }
  std::string ReloadListOfGames() {
    The<GamesMenu>()->OnLoad();
    std::string names;
    for (auto& button : The<GamesMenu>()->object->GetAllInSubtree<GamesButton>()) names += button->object->name + " ";
    return names;
  }
  // Returns why the games are locked. If they're open, returns an empty string.
  std::string RefreshLock() {
    Menu()->RefreshLockStatusOfButtons();
    app->Wait(0.2);
    return The<GamesMenuButton>()->message;
  }
  void SignIn(const std::string& inProduct) {
    GoOnline();
    Open(inProduct);
    const auto login = app->Get<LoginStudent>("studentLoginView");
    login->studentLoginView->Show(false);
    login->username->inputField->SetText("sam7");
    login->password->inputField->SetText("apples");
    login->StudentLoginOnClick();
    app->Wait(0.1);
    State::SetJsonProperty(StateKeys::countryCode, "eng");
    WaitForLoad();
    FinishPlacement();
  }
  void FinishPlacement() {
    State::SetJsonProperty(StateKeys::assessmentDone, true);
    State::SetJsonProperty(StateKeys::kelvraAge, Decimal(7));
    State::SetJsonProperty(StateKeys::targetStars, 1000);
  }
  void TapGames() {
    RefreshLock();
    OpenDrawer();
    Tap("gamesMenuButton");
    app->Wait(3);
  }
  static std::string ReasonIn(const ChoiceModal& dialog) {
    const Ref<SceneObject> reason = dialog.modal->Find("reason");
    return reason->IsActive() ? reason->GetInSubtree<Text>()->GetText() : "";
  }
  void Enter(auto& dialog, const std::string& digits) {
    dialog.boxes->BeginTyping();
    app->Type(digits);
    app->Tap(dialog.primaryButton);
    app->Wait(3);
  }
};

}  // namespace

TEST_F(MenuOfGames, ListsTheGamesForTheChildsAge) {
  Arrive("maths", 7);
  OpenGames();
  TakePicture("menu");
  EXPECT_EQ(ReloadListOfGames(), "bakeryBlast monkeyMania mathsExplosion ");
  State::RemoveJsonProperty(StateKeys::dateOfBirth);
  EXPECT_EQ(ReloadListOfGames(), "bakeryBlast monkeyMania hungryDonkey ") << "without an age, those for the youngest";
}

TEST_F(MenuOfGames, HasNoBombGameInTheUS) {
  Arrive("maths", 7);
  OpenGames();
  StoredSettings::SetText("region", "us");
  EXPECT_EQ(ReloadListOfGames(), "bakeryBlast monkeyMania ");
}

TEST_F(MenuOfGames, LeavesOutGamesThatTheBackendHasHidden) {
  Arrive("maths", 7);
  OpenGames();
  State::SetJsonProperty("monkeyManiaHidden", true, "maths");
  EXPECT_EQ(ReloadListOfGames(), "bakeryBlast mathsExplosion ");
}

TEST_F(MenuOfGames, OpensOnlyAfterEnoughWorkAndNotAfterTooMuch) {
  Arrive("maths");
  EXPECT_EQ(RefreshLock(), "") << "a guest";
  UserManager::student->first_name = "Maya";
  EXPECT_NE(RefreshLock(), "");
  OpenDrawer();
  Tap("gamesMenuButton");
  TakePicture("locked");
  EXPECT_FALSE(Menu()->gamesView->IsShown());

  State::SetJsonProperty(StateKeys::assessmentDone, true);
  State::SetJsonProperty(StateKeys::kelvraAge, Decimal(7));
  State::SetJsonProperty(StateKeys::targetStars, 20);
  EXPECT_TRUE(RefreshLock().ends_with("Then the games open.")) << RefreshLock();

  State::UpdateTodaysWorkRecordForGames(7, 0);
  EXPECT_EQ(RefreshLock(), "To open Games, earn more stars: 3 to go!") << "half of the 20 stars are enough";
  State::UpdateTodaysWorkRecordForGames(3, 0);
  EXPECT_EQ(RefreshLock(), "");

  State::UpdateTodaysWorkRecordForGames(200, 0);  // more than 200 in a day are too many
  RefreshLock();
  EXPECT_EQ(The<GamesMenuButton>()->messageType, "HEALTHYUSAGE");
  The<GamesMenuButton>()->HealthyUsageUnlocked();
  EXPECT_EQ(RefreshLock(), "");
}

TEST_F(MenuOfGames, PinOpensTheGamesOnceIfTheChildHasTooFewStars) {
  SignIn("maths");
  PinModal& pin = *Menu()->pinModalManager->pinModal;
  State::UpdateTodaysWorkRecordForGames(1, 0);
  TapGames();
  app->PictureInAllShapes("games-pin");
  EXPECT_EQ(ReasonIn(pin), RefreshLock());
  Enter(pin, "9999");
  EXPECT_FALSE(Menu()->gamesView->IsShown());

  for (int digit = 0; digit < 4; ++digit) app->PressKey(Key::Backspace);
  Enter(pin, "1234");
  EXPECT_TRUE(Menu()->gamesView->IsShown());
  EXPECT_NE(RefreshLock(), "") << "the next time, they need the PIN again";
}

TEST_F(MenuOfGames, PinUnlocksTheGamesForTheDayIfTheChildHasTooManyStars) {
  SignIn("maths");
  State::SetJsonProperty(StateKeys::targetStars, 20);
  State::UpdateTodaysWorkRecordForGames(tooManyStars, 0);
  TapGames();
  app->Picture("games-pin-over-drawer");
  Enter(*Menu()->pinModalManager->pinModal, "1234");
  EXPECT_FALSE(Menu()->gamesView->IsShown()) << "the PIN only unlocks the button, which is still in the open drawer";
  Tap("gamesMenuButton");
  EXPECT_TRUE(Menu()->gamesView->IsShown());
  EXPECT_EQ(RefreshLock(), "");
}

// Without a PIN, more stars still open the games, so the child is told how many are missing.
TEST_F(MenuOfGames, SaysOfflineHowManyStarsAreMissing) {
  SignIn("maths");
  GoOffline();
  State::UpdateTodaysWorkRecordForGames(1, 0);
  TapGames();
  const OkPopup& popup = *The<GamesMenuButton>()->okPopup;
  EXPECT_TRUE(popup.object->IsActive());
  EXPECT_EQ(popup.messageText->GetText(), RefreshLock());
}

TEST_F(MenuOfGames, SaysOfflineThatTheChildHasTooManyStarsUntilTheNextDay) {
  SignIn("maths");
  GoOffline();
  State::UpdateTodaysWorkRecordForGames(tooManyStars, 0);
  TapGames();
  app->PictureInAllShapes("games-limit-offline");
  EXPECT_EQ(ReasonIn(*Menu()->pinModalManager->noticeModal), RefreshLock());

  Clock::Skip(std::chrono::days(1));
  app->Wait(1);
  EXPECT_FALSE(Menu()->pinModalManager->object->IsActive());
}

TEST_F(MenuOfGames, ParentalGateOpensTheGamesWithoutAnAccount) {
  Arrive("maths");
  UserManager::student->first_name = "Maya";
  FinishPlacement();
  State::UpdateTodaysWorkRecordForGames(1, 0);
  TapGames();
  ParentalGate& gate = *Menu()->pinModalManager->parentalGate;
  app->PictureInAllShapes("games-gate");
  EXPECT_EQ(ReasonIn(gate), RefreshLock());
  Enter(gate, gate.correctCode);
  EXPECT_TRUE(Menu()->gamesView->IsShown());

  Menu()->pinModalManager->ShowWithAction({}, {}, {}, {}, /*forceParentalGate=*/true);
  EXPECT_EQ(ReasonIn(gate), "") << "the next request has a different reason";
}

TEST_F(MenuOfGames, AsksForTheAssignmentBeforeTheWordsInSpelling) {
  SignIn("spell");
  EXPECT_EQ(RefreshLock(), Terms::messagePleaseReviseWordsBeforeGames()) << "there's no assignment yet";

  QuestionDAO::Instance->InsertAssignments(
      {{.id = 2, .concept_id = 5001, .user_id = UserManager::student->id, .date_to_show = "2026-03-01 00:00:00"}});
  Menu()->learnView->object->GetOrAdd<LearningZoneManager>()->GetNumberOfAssignments(/*useStoredValue=*/false);
  app->Wait(1);
  EXPECT_EQ(RefreshLock(), Terms::messageCompleteTheNextPartOfYourAssignmentFirst());
}

TEST_F(MenuOfGames, ChallengeNeedsAnUnlockedTable) {
  Arrive("tables");
  Ref<OkPopup> popup = app->Get<OkPopup>("gamesLockedPopup");
  const std::pair<Json, std::string> cases[] = {
      {Json(), Terms::messageYouMustLearnTablesBeforeSixtySecond()},
      {Json::Parse(R"({"2": {"locked": true}})"), "You must unlock some tables before doing the challenge"}};
  for (const auto& [tables, message] : cases) {
    State::SetJsonProperty(StateKeys::timesTablesData, tables);
    OpenDrawer();
    EXPECT_FALSE(app->Find("gamesMenuButton")->IsActive());
    Tap("sixtySecondMenuButton");
    EXPECT_EQ(popup->messageText->GetText(), message);
    app->Tap(popup->okButton);
    app->Wait(0.5);
  }
  EXPECT_EQ(Scenes::Active(), "MainMenu");
}
