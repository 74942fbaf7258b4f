#include "SettingsTabsFixture.h"
#include "games/menu/GamesMenuButton.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"
#include "settings/programme/WorkProgramme.h"
#include "state/document/CurrentStateChecker.h"

class WorkProgrammeTest : public SettingsTabsFixture {
 protected:
  static constexpr int allTables = 12;

  // Sets which times tables the child has rated and mastered, counting from 1, and shows that in the work programme.
  void RateTables(int ratedTables, int masteredTables) {
    Json tables = Json::Object();
    for (int table = 1; table <= ratedTables; ++table)
      tables.Set(std::to_string(table), Json::Object({{"mastered", table <= masteredTables}}));
    State::SetJsonProperty(StateKeys::timesTablesData, tables);
    app->Get<WorkProgramme>("workProgrammePanel")->OnShow();
  }
  void RateAllTables() {
    RateTables(allTables, allTables);
    app->Wait(0.1);  // until the rows below have moved down
  }
};

TEST_F(WorkProgrammeTest, GamesOpenImmediatelyWithoutTheHealthyLimit) {
  Visit("maths");
  State::SetJsonProperty(StateKeys::assessmentDone, true);
  State::SetJsonProperty(StateKeys::kelvraAge, Decimal(7));
  State::SetJsonProperty(StateKeys::targetStars, 20);
  constexpr int moreThanHealthyStars = 201;
  State::UpdateTodaysWorkRecordForGames(moreThanHealthyStars, 0);
  menu->RefreshLockStatusOfButtons();  // the learning zone does this when it loads

  OpenLocked("workProgrammeButton");
  const auto games = app->Get<GamesMenuButton>("gamesMenuButton");
  EXPECT_EQ(games->messageType, "HEALTHYUSAGE");
  Tap("healthyUsageField");
  EXPECT_EQ(games->message, "");
  EXPECT_FALSE(Saved()["maths"].Get("healthyUsageEnabled", true))
      << "it must be saved now, because the parent may leave at any moment";
}

// --- The curriculum

TEST_F(WorkProgrammeTest, CurriculumChangesOnceConfirmedAndAFailedSaveIsRetried) {
  Visit("maths");
  OpenLocked("workProgrammeButton");
  app->PictureInAllShapes("settings-work-programme");
  const auto programme = app->Get<WorkProgramme>("workProgrammePanel");
  EXPECT_FALSE(programme->syncButton->Interactable());

  Tap("countryButton");
  Tap("countries/wal");
  app->PictureInAllShapes("settings-countries");
  Tap("countrySelectionPopup/room/card/closeButton");
  EXPECT_EQ(programme->countrySelection->countryField->GetText(), "England") << "Wales hasn't been confirmed";

  Tap("countryButton");
  Tap("countries/usa");
  backend->server.AnswerNext("POST", "/api/updatestudent", {.status = 500});
  Tap("countrySelectionPopup/room/card/confirmButton");
  app->Wait(4);
  EXPECT_EQ(ILocalizationManager::CurrentLanguage(), "en-US");
  EXPECT_FALSE(programme->learningZone->loaded) << "it must be loaded again, for the new curriculum";

  EXPECT_TRUE(programme->syncButton->Interactable()) << "the backend doesn't have the change yet";
  app->Get<ScrollView>("workProgrammePanel/list/scrollView")->SetVerticalPosition(0);
  Tap("syncButton");
  app->Tap(programme->connectivityPopup->okButton);
  app->Wait(5);
  EXPECT_FALSE(programme->syncButton->Interactable());
  EXPECT_EQ(Json::Parse(backend->StateOf(samsId))["universal"].Get("countryCode", ""), "usa");
}

TEST_F(WorkProgrammeTest, OfflineWorkInAnotherAppDoesntRestoreTheOldCurriculum) {
  Visit("maths");
  Json english = State::currentState.Copy();
  english["universal"].Set("totalStarsEarned", 500);
  OpenLocked("workProgrammeButton");
  const auto programme = app->Get<WorkProgramme>("workProgrammePanel");
  programme->countrySelection->currentCountryCode = "usa";
  programme->SaveCurriculum();
  app->Wait(2);
  const Json maths = State::currentState.Copy();

  for (const auto& [device, server] : {std::pair(maths, english), {english, maths}}) {
    const Json merged = device.Copy();
    CurrentStateChecker::UpdateDeviceCurrentStateWithDatabaseCopyIfRequired(merged, server);
    EXPECT_EQ(merged["universal"].Get("countryCode", ""), "usa");
    EXPECT_EQ(merged["universal"].Get("totalStarsEarned", 0), 500);
  }
}

// The device remembers the curriculum for a family's next child. But what a pupil chooses may be wrong for the class.
TEST_F(WorkProgrammeTest, NewPupilDoesntGetAClassmatesCurriculum) {
  Visit("maths", "kim8", "plums");
  const auto programme = app->Get<WorkProgramme>("workProgrammePanel");
  programme->countrySelection->currentCountryCode = "usa";
  programme->SaveCurriculum();
  app->Wait(2);

  State::RemoveJsonProperty(StateKeys::countryCode);  // from now on, Kim stands for a pupil who has just joined
  app->Find("signUp")->SetActive(true);
  menu->OpenLearningZone();
  app->Wait(5);
  EXPECT_EQ(State::GetJsonProperty(StateKeys::countryCode), "");
  EXPECT_TRUE(IsShown("curriculumSelectionView"));
}

// --- Times tables

TEST_F(WorkProgrammeTest, ModeDependsOnTheTimesTables) {
  Visit("tables");
  OpenLocked("workProgrammeButton");
  const auto programme = app->Get<WorkProgramme>("workProgrammePanel");
  struct Case {
    int ratedTables, masteredTables;
    std::string mode;
  };
  const Case cases[] = {{allTables - 1, allTables - 1, Terms::titleSelfAssessment()},
                        {allTables, allTables - 1, Terms::labelModeNormal()},
                        {allTables, allTables, Terms::labelModeMastered()}};
  for (const auto& [ratedTables, masteredTables, mode] : cases) {
    RateTables(ratedTables, masteredTables);
    EXPECT_EQ(programme->modeText->GetText(), mode);
    EXPECT_EQ(IsShown("recalibrateButton"), ratedTables == allTables);
  }
  app->PictureInAllShapes("settings-work-programme-tables");
}

TEST_F(WorkProgrammeTest, ParentCanLockATimesTable) {
  Visit("tables");
  OpenLocked("workProgrammeButton");
  RateAllTables();
  Tap("restrictedTablesField");
  Tap("tablesSelectionModal/modal/tables/7");
  EXPECT_TRUE(Saved()["tables"]["timesTablesData"]["7"].Get("locked", false));
}

TEST_F(WorkProgrammeTest, TimesTablesAreOnlyRatedAgainIfTheParentAgrees) {
  Visit("tables");
  OpenLocked("workProgrammeButton");
  RateAllTables();
  Tap("recalibrateButton");
  EXPECT_FALSE(IsShown("tablesCalibrationPopup"))
      << "the app must ask first, because the mastered tables would be lost";
  app->Wait(0.5);
  app->Tap(app->Get<WorkProgramme>("workProgrammePanel")->yesOrNoPopup->yesButton);
  EXPECT_TRUE(IsShown("tablesCalibrationPopup"));
}
