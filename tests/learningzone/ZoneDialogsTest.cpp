#include "ZoneFixture.h"
#include "localisation/Terms.h"
#include "state/FeatureFlags.h"
#include "state/progress/StreakSaverManager.h"
#include "state/progress/WorkRecordManager.h"

namespace {

class ZoneDialogs : public ZoneFixture {
 protected:
  void SignInAfterPlacement(const std::string& product = "maths") {
    SignIn(product, R"({"assessmentDone":true,"kelvraAge":"7.2","xADayCountBeforeNTW":9,"trickyQuestions":[1001003]})");
    CurrentStateManager::SetJsonProperty(
        "walkthroughsCompleted", Json::Object({{"learningZone", true}, {"streakSaverPopup", true}}), "universal");
    CurrentStateManager::SetJsonProperty("streakSaverEnabled", true, "universal");
    FeatureFlags::SetStreakSaverEnabled(true);
    StreakSaverManager::SetSavingStreak(false);
  }
};

}  // namespace

TEST_F(ZoneDialogs, StreakKeptByASaverNeedsAnExercise) {
  SignInAfterPlacement();
  MissDaysWithASaver();
  Open();
  EXPECT_EQ(zone->streakSaverModal->title->GetText(), Terms::titleKelvraIsSavingYourStreak());
  Picture("streak-held");

  app.Tap("streakSaverModal/modal/buttons/primaryButton");
  app.Wait(1);
  EXPECT_TRUE(zone->streakNews->upcomingExerciseModal->object->IsActive());
  Picture("streak");
  app.Tap("upcomingExerciseModal/modal/closeButton");
  app.Wait(1);
  EXPECT_EQ(zone->choiceModal->title->GetText(), Terms::titleCompleteAnActivityToKeepStreak());

  app.Tap("LearnView/choiceModal/modal/buttons/primaryButton");
  app.Wait(1);
  auto& buttons = *zone->streakNews->upcomingExerciseModal->exerciseButtonLayout;
  ASSERT_EQ(buttons.ChildCount(), 3) << "X-a-day, New This Week and tricky questions";
  buttons.Child(0)->GetInSubtree<Button>()->Press();
  app.Wait(0.5);
  EXPECT_EQ(nextScene + " " + SceneParameters::exercise.Name(), "ExerciseIntro xADay");
}

TEST_F(ZoneDialogs, EachStreakSaverIsAnnouncedAndAddedOnce) {
  SignInAfterPlacement();
  StreakSaverManager::SetStreakSaverEarned(true);
  Open();
  EXPECT_EQ(zone->choiceModal->title->GetText(), Terms::title1StreakSaverEarned());
  EXPECT_EQ(StreakSaverManager::StreakSavers(), 1);
  EXPECT_FALSE(StreakSaverManager::StreakSaverEarned());
  Finish(zone->OnLoad());
  EXPECT_EQ(StreakSaverManager::StreakSavers(), 1);

  StreakSaverManager::SetStreakSaverEarned(true);
  Open();
  EXPECT_EQ(zone->streakSaverModal->title->GetText(), Terms::titleStreakSaverEarned());
  Picture("second-saver");
  Open();  // the app was closed while the dialog was open
  EXPECT_FALSE(zone->streakSaverModal->object->IsActive());
  EXPECT_EQ(StreakSaverManager::StreakSavers(), 2);
}

// The learning zone loads again on a new day, or if the child has worked on another device.
TEST_F(ZoneDialogs, ParentIsOnlyAskedForOnceAfterSigningIn) {
  Clock::SetUtc(MakeDateTime(2026, 3, 10, 19));  // in the evening, a parent may be nearby
  SignInAfterPlacement();
  UserManager::student->first_name = "Ann";
  SceneParameters::navigatingFrom = "Login";
  Open();
  const SceneObject& dialog = *zone->linkParentAccountModal->object;
  ASSERT_TRUE(dialog.IsActive());

  zone->linkParentAccountModal->ClosePopup();
  app.Wait(1);
  Finish(zone->OnLoad());
  app.Wait(1);
  EXPECT_FALSE(dialog.IsActive());
}

TEST_F(ZoneDialogs, LastLessonIsCelebratedOnceEvenIfTheAppWasClosedOnTheResults) {
  SignInAfterPlacement();
  Set("kelvraAge", "20");  // beyond the age of the last lesson
  Finish(WorkRecordManager::AdvanceKelvraAge(0));
  SceneParameters::LoadScene("");  // the app was closed on the results screen
  Open();
  EXPECT_TRUE(zone->okPopup->object->IsActive());
  EXPECT_EQ(zone->okPopup->titleText->GetText(), Terms::messageTitleCongratulations());

  Open();
  EXPECT_FALSE(zone->okPopup->object->IsActive());
}

TEST_F(ZoneDialogs, CelebrationOfTheLastLessonNamesTheProduct) {
  SignInAfterPlacement("spell");
  CurrentStateManager::SetJsonProperty(StateKeys::appCompletionIsNews, true);
  Open();
  EXPECT_TRUE(zone->okPopup->messageText->GetText().contains("every lesson in Spelling"));
}

TEST_F(ZoneDialogs, MessagesAppearOneByOne) {
  Clock::SetUtc(MakeDateTime(2026, 12, 3, 12));
  SignInAfterPlacement("english");
  // The child has lost their streak, and has no streak saver left.
  StreakSaverManager::SetFirstStreakSaverEarned(true);
  StreakSaverManager::SetStreakReset(true);
  // They have worked today, so they may open the winter calendar's door.
  SetWork({{xADay}});
  Set("lastExerciseCompletedTimestamp", std::to_string(Days::Now()));
  // They have just finished the last lesson.
  CurrentStateManager::SetJsonProperty(StateKeys::appCompletionIsNews, true);
  // They haven't had the tour yet.
  CurrentStateManager::SetJsonProperty("walkthroughsCompleted", Json::Object(), "universal");

  Open();
  EXPECT_EQ(zone->choiceModal->title->GetText(), Terms::titleLostYourStreak());
  EXPECT_FALSE(zone->okPopup->object->IsActive());
  EXPECT_FALSE(zone->walkthrough->object->IsActive());
  zone->choiceModal->ClosePopup();

  const std::string invitationToOpenTheDoor = Terms::messageLZEnglishXADayCompleted();
  const std::string praiseForLastLesson = Format(Terms::messageCompletedLastLesson(), Terms::labelEnglish());
  for (const std::string& message : {invitationToOpenTheDoor, praiseForLastLesson}) {
    app.Wait(1);
    EXPECT_EQ(zone->okPopup->messageText->GetText(), message);
    EXPECT_FALSE(zone->walkthrough->object->IsActive());
    app.Tap(zone->okPopup->okButton);
  }
  app.Wait(2);
  EXPECT_TRUE(zone->walkthrough->object->IsActive());
}

TEST_F(ZoneDialogs, AssignmentsComeBeforeTimesTables) {
  SignIn("tables", R"({"timesTablesData":{"7":{}}})");
  Open();
  EXPECT_EQ(OfferedExercises(), "learn challenge");

  Questions().InsertAssignments({{.id = 1, .concept_id = 1, .user_id = 5, .date_to_show = "2026-03-01 00:00:00"}});
  zone->learningZoneManager->ClearCache();
  TapNode("learn");
  app.Wait(0.5);
  EXPECT_EQ(nextScene, "");
  EXPECT_EQ(zone->okPopup->messageText->GetText(), Terms::messageMustCompleteAssignmentsFirst());
  Finish(zone->RedrawExercises());
  EXPECT_EQ(OfferedExercises(), "addedExtra");
}

TEST_F(ZoneDialogs, ShortWordListWithoutALessonStartsWithItsFirstWord) {
  SignInAfterPlacement();
  Questions().InsertOrUpdateQuestionsAndConcepts(
      {{.id = 9000001, .concept_id = 9000, .question_number = 1, .question = "cat", .question_type = "lcwc"}},
      {{.id = 9000, .title = "Our words", .type_id = Constants::Custom}});
  Questions().InsertAssignments(
      {{.id = 1, .concept_id = 9000, .user_id = 5, .date_to_show = "2026-03-01 00:00:00", .question_only = true}});

  Open();
  TapNode("addedExtra");
  app.Wait(1);
  app.Tap("assignmentsGrid/LZAssignmentCell/letsGoButton");
  app.Wait(1);
  EXPECT_EQ(nextScene + " " + SceneParameters::exercise.Name(), "Questions addedExtraQuestionOnly");
  EXPECT_EQ(SceneParameters::questions.size(), 1);
}

TEST_F(ZoneDialogs, TappedNodeOpensItsExercise) {
  struct {
    std::string product, exercise, scene, view;
  } cases[] = {{"maths", "xADay", "ExerciseIntro", ""},
               {"maths", "newThisWeek", "ExerciseIntro", ""},
               {"spell", "words", "ExerciseIntro", "PracticeTest"}};
  for (auto& [product, exercise, scene, view] : cases) {
    SCOPED_TRACE(exercise);
    SignInAfterPlacement(product);
    Set("revisedTimes", 2);
    Open();
    TapNode(exercise);
    app.Wait(0.5);
    EXPECT_EQ(nextScene, scene);
    EXPECT_EQ(SceneParameters::exercise.Name(), exercise);
    EXPECT_EQ(SceneParameters::viewToShow, view);
  }
}

TEST_F(ZoneDialogs, TappingAnotherNodeDoesntAffectTheExerciseThatIsLoading) {
  SignInAfterPlacement();
  Open();
  TapNode("xADay");
  TapNode("newThisWeek");
  EXPECT_EQ(SceneParameters::exercise.Name(), "xADay");
  EXPECT_EQ(SceneParameters::conceptId, 0);
}

TEST_F(ZoneDialogs, TappingACaptionOpensItsNode) {
  SignInAfterPlacement("spell");
  Set("revisedTimes", 2);
  Open();
  app.TapAt(zone->availableExercises.back()->Find("button/caption")->CanvasCentre());
  app.Wait(0.5);
  EXPECT_EQ(nextScene, "ExerciseIntro");
}

TEST_F(ZoneDialogs, TheOtherProductsAreOffered) {
  SignInAfterPlacement("english");
  Open();
  app.Tap("mainMenuButton");
  app.Wait(1);
  app.Tap("switchAppButton");
  app.Wait(1);
  Picture("switch");
  EXPECT_FALSE(Stage::Find("appButtonsContainer")->Find("english")->ActiveSelf());
  EXPECT_TRUE(Stage::Find("appButtonsContainer")->Find("maths")->IsActive());
}
