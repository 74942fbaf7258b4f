// Tests a guest's way to the placement test, without a backend.
#include "ZoneFixture.h"
#include "scheduling/today/LZBaselineIcon.h"
#include "state/document/CurrentStateChecker.h"

namespace {

class PlacementRoad : public ZoneFixture {
 protected:
  static constexpr char confirmIntroduction[] = "baselineIntroPopup/content/buttons/primaryButton";
  static constexpr char confirmBirthDate[] = "calibrationDateOfBirthPopup/modal/buttons/primaryButton";
  static constexpr char confirmConfidence[] = "calibrationConfidencePopup/modal/buttons/primaryButton";

  void SignInGuest(const std::string& product) {
    SignIn(product);
    UserManager::student = Student{.username = "Guest", .api_token = " "};
  }
  void ChooseApril2018() {
    app.Tap("openPicker");
    app.Wait(0.1);
    app.Tap("year6");
    app.Tap("month3");
    app.Wait(0.1);
  }
  // Starts the placement, and enters the child's date of birth and confidence.
  void StartPlacement() {
    app.Tap("displayedExercises/assessmentButton");
    app.Wait(0.5);
    app.Tap(confirmIntroduction);
    app.Wait(0.5);
    app.Tap(confirmBirthDate);  // nothing happens, because no date has been chosen yet
    EXPECT_TRUE(zone->placement->calibrationDateOfBirthPopup->object->IsActive());
    ChooseApril2018();
    EXPECT_EQ(zone->placement->calibrationDateOfBirthPopup->inputField->GetText(), "April 2018");
    app.Tap(confirmBirthDate);
    app.Wait(0.5);
    app.Tap("segment3");
    app.Tap(confirmConfidence);
    app.Wait(0.5);
  }

  static constexpr const char* productsWithPlacement[] = {"maths", "english", "spell"};
};

}  // namespace

TEST_F(PlacementRoad, LeadsAGuestToTheFirstQuestion) {
  for (const char* product : productsWithPlacement) {
    SCOPED_TRACE(product);
    StoredSettings::DeleteAll();
    SignInGuest(product);
    Open();
    EXPECT_EQ(OfferedExercises(), "assessment");
    StartPlacement();

    EXPECT_EQ(nextScene, "Questions");
    EXPECT_EQ(SceneParameters::exercise.Name(), "assessment");
    EXPECT_EQ(SceneParameters::questions.size(), 5);
    auto placement = CurrentStateManager::GetAssessmentData();
    ASSERT_TRUE(placement);
    EXPECT_EQ(placement->chronologicalAge, Decimal::Parse("7.9"));
    EXPECT_EQ(placement->confidence, 3);
    EXPECT_EQ(StoredSettings::GetText("ChildDateOfBirth"), "2018-04-15");
  }
}

TEST_F(PlacementRoad, ContinuesWhereTheChildLeftIt) {
  for (const char* product : productsWithPlacement) {
    SCOPED_TRACE(product);
    StoredSettings::DeleteAll();
    SignInGuest(product);
    Open();
    StartPlacement();

    Open();
    const Ref<SceneObject> node = zone->availableExercises[0];
    EXPECT_EQ(node->GetInSubtree<LZBaselineIcon>()->iterationLabel->GetText(), "1/2") << "the first of two rounds";
    app.Tap("displayedExercises/baselineButton");
    app.Wait(0.5);
    EXPECT_EQ(nextScene + " " + SceneParameters::exercise.Name(), "ExerciseIntro assessment");
  }
}

TEST_F(PlacementRoad, TimesTablesAreRatedFirst) {
  SignInGuest("tables");
  Open();
  app.Tap("displayedExercises/learnButton");
  app.Wait(0.5);
  ChooseApril2018();
  app.Tap(confirmBirthDate);
  app.Wait(0.5);

  app.Tap("table3/options/Easy");
  app.TapAt({20, 500});  // outside the dialog
  app.Wait(0.5);
  for (int page = 0; page < 3; ++page) {
    EXPECT_FALSE(zone->placement->calibrationDifficultyTablesPopup->primaryButton->object->IsActive());
    app.Tap("turning/nextButton");
    app.Wait(0.6);
  }
  app.Tap("table12/options/Tricky");
  app.Tap("turning/confirmButton");
  app.Wait(0.2);
  EXPECT_EQ(nextScene + " " + SceneParameters::exercise.Name(), "ExerciseIntro learn");

  const Json tables = CurrentStateManager::GetJsonProperty("timesTablesData", "tables");
  auto firstQuestionOf = [&](const char* table) { return tables[table].Get("question", 0); };
  EXPECT_EQ(tables.Size(), 12);
  EXPECT_GT(firstQuestionOf("3"), firstQuestionOf("4")) << "3 is easy";
  EXPECT_GT(firstQuestionOf("4"), firstQuestionOf("12")) << "12 is tricky";
}

// Rating the times tables deliberately starts all of them again, but the other device still has the old results.
TEST_F(PlacementRoad, NewRatingOfTheTablesIsNotUndoneByAnotherDevice) {
  SignInGuest("tables");
  Open();
  const auto rating = zone->placement->calibrationDifficultyTablesPopup;
  Finish(rating->SaveCalibrationData());
  CurrentStateManager::GetJsonProperty("timesTablesData", "tables")["7"].Set("mastered", true);
  const Json stateOnOtherDevice = CurrentStateManager::currentState.Copy();

  Clock::Skip(std::chrono::hours(1));
  Finish(rating->SaveCalibrationData());
  CurrentStateChecker::UpdateDeviceCurrentStateWithDatabaseCopyIfRequired(CurrentStateManager::currentState,
                                                                          stateOnOtherDevice);
  EXPECT_FALSE(CurrentStateManager::GetJsonProperty("timesTablesData", "tables")["7"].Get("mastered", true));
}

TEST_F(PlacementRoad, UnknownBirthDateStaysUnknown) {
  SignInGuest("maths");
  Open();
  Finish(zone->StartCalibration());
  EXPECT_EQ(CurrentStateManager::GetAssessmentData()->chronologicalAge, 0);
  EXPECT_TRUE(CurrentStateManager::GetJsonProperty("dateOfBirth", "universal").IsNull());
}

TEST_F(PlacementRoad, ImpossibleBirthDateIsAskedForAgain) {
  SignInGuest("maths");
  Open();
  const auto popup = zone->placement->calibrationDateOfBirthPopup;
  for (auto [dateOfBirth, isAsked] :
       {std::pair(MakeDateTime(1980, 5, 2), true), {Clock::Local(), true}, {MakeDateTime(2018, 4, 15), false}}) {
    SCOPED_TRACE(YearOf(dateOfBirth));
    UserManager::student->date_of_birth = Culture::Invariant().FormatDate(dateOfBirth, "yyyy-MM-dd");
    CurrentStateManager::SetJsonProperty(StateKeys::dateOfBirth, ToUnixSeconds(dateOfBirth));
    zone->DisplayPreAssessmentModal(true);
    app.Wait(0.5);
    EXPECT_EQ(popup->object->IsActive(), isAsked);
    if (isAsked) EXPECT_FALSE(popup->primaryButton->Interactable());  // the impossible date isn't preselected
    popup->ClosePopup(false);
  }
}

TEST_F(PlacementRoad, StaysInTheLearningZoneIfThereAreNoQuestions) {
  SignInGuest("maths");
  Open();
  Questions().TruncateQuestionsAndConcepts();
  AssessmentManager::ClearConceptCache();
  Finish(zone->StartCalibration());
  EXPECT_EQ(nextScene, "");
}

// The child may have finished the test on another device while the introduction was open here.
TEST_F(PlacementRoad, DoesntStartAgainIfTheTestIsDone) {
  SignInGuest("maths");
  Open();
  Set("assessmentDone", true);
  Finish(zone->StartCalibration());
  EXPECT_EQ(nextScene, "");
}
