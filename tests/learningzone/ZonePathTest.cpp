#include "ZoneFixture.h"

namespace {

class ZonePath : public ZoneFixture {
 protected:
  void SignInAfterPlacement(const std::string& product, const std::string& members = "") {
    SignIn(product, R"({"assessmentDone":true,"kelvraAge":"7.2","timesTablesData":{"7":{}},"xADayCountBeforeNTW":9)" +
                        members + "}");
    UserManager::student->first_name = "Maya";
    StoredSettings::SetNumber("5walkthroughlearningZone", 1);
  }
  // Returns the days and their exercises, oldest first: "Yesterday: 10-a-day, Today: …".
  std::string Path() const {
    constexpr std::string_view dateLine = "DateLine ";
    std::string path;
    for (const Ref<SceneObject>& item : zone->learningPath->displayedExercises->Children()) {
      const auto activity = item->Get<LearningZoneActivity>();
      if (item->name.starts_with(dateLine)) path += item->name.substr(dateLine.size()) + ": ";
      else if (activity) path += activity->ActivityName + ", ";
    }
    return path;
  }

  static constexpr int unknown = 99;
  using Work = std::vector<std::vector<int>>;  // the exercises of each day, newest first
  const Work dailyExercises = {{},           {xADay, historical}, {addedExtra}, {trickyQuestions, xADay, unknown},
                               {historical}, {xADay, assessment}};
  const Work tables = {{}, {learn}, {challenge, learn}, {trickyQuestions}};
  const Work spelling = {{revise}, {}, {words, newThisWeek}};
};

}  // namespace

// The path leaves out historical exercises and unknown types, as well as those that the product doesn't have.
TEST_F(ZonePath, ShowsFinishedAndUpcomingExercisesInAllProducts) {
  struct {
    std::string product;
    Work work;
    std::string path, offered;
  } cases[] = {
      {"maths", dailyExercises,
       "Thursday: 10-a-day, Find my level 0/2, Saturday: Tricky Questions, 10-a-day, Sunday: Assignments, Yesterday: "
       "10-a-day, ",
       "xADay newThisWeek trickyQuestions"},
      {"english", dailyExercises,
       "Thursday: 10-a-day, Find my level 0/2, Saturday: Tricky Questions, 10-a-day, Sunday: Assignments, Yesterday: "
       "10-a-day, ",
       "xADay newThisWeek trickyQuestions"},
      {"tables", tables, "Saturday: Tricky Questions, Sunday: Challenge, Learn, Yesterday: Learn, ", "learn challenge"},
      {"spell", spelling, "Sunday: Words, Today: Revise, ", "revise words trickyQuestions"},
  };
  for (auto& [product, work, path, offered] : cases) {
    SCOPED_TRACE(product);
    SignInAfterPlacement(product, R"(,"trickyQuestions":[1001003,2001003,5001003],"revisedTimes":2)");
    SetWork(work);
    Open();
    Picture("work-" + product);
    EXPECT_EQ(Path(), path);
    EXPECT_EQ(OfferedExercises(), offered);
  }
}

TEST_F(ZonePath, IsReadyForTouchesOnceItHasLoaded) {
  for (auto& [product, work] : std::map<std::string, Work>{
           {"maths", dailyExercises}, {"english", dailyExercises}, {"tables", tables}, {"spell", spelling}}) {
    SCOPED_TRACE(product);
    SignInAfterPlacement(product);
    SetWork(work);
    Open();
    EXPECT_TRUE(zone->sceneLoaded);
    EXPECT_FALSE(zone->learningPath->touchStopper->ActiveSelf());
    EXPECT_FLOAT_EQ(zone->learningPath->messageArea->Opacity(), 1);
    EXPECT_FLOAT_EQ(zone->completedExercises.back()->LocalPosition().y, 0) << "the newest node must be in the middle";
  }
}

TEST_F(ZonePath, TodaysNodesAndTheLastFinishedOneStayVisibleAfterAResize) {
  SignInAfterPlacement("maths");
  SetWork({{}, {xADay, historical}, {addedExtra}, {trickyQuestions, xADay}, {historical}, {xADay, addedExtra}});
  Open();
  for (auto [width, height] : {std::pair{1024, 768}, {1560, 720}}) {
    app.App().Resize(width, height);
    app.Wait(0.1);
    EXPECT_GT(zone->completedExercises.back()->Corners()[0].x, 0) << width;
    EXPECT_NEAR(zone->learningPath->scrollView->Position().x, 1, 0.01) << width;
  }
}

TEST_F(ZonePath, FirstFinishedNodeIsVisibleInANarrowWindow) {
  SignInAfterPlacement("maths");
  app.App().Resize(1024, 768);
  SetWork({{xADay}});
  Open();
  EXPECT_GT(zone->completedExercises.back()->Corners()[0].x, 0);
}

TEST_F(ZonePath, MessageFadesOutWhileScrollingAndReturnsInAWideWindow) {
  SignInAfterPlacement("maths");
  app.App().Resize(1024, 768);
  SetWork({{xADay}});
  Open();
  ASSERT_TRUE(zone->learningPath->scrollView->CanScroll());
  zone->learningPath->scrollView->SetHorizontalPosition(0);
  app.Wait(0.1);
  EXPECT_EQ(zone->learningPath->messageArea->Opacity(), 0);

  app.App().Resize(2400, 900);
  app.Wait(0.1);
  ASSERT_FALSE(zone->learningPath->scrollView->CanScroll());
  EXPECT_EQ(zone->learningPath->messageArea->Opacity(), 1);
}

TEST_F(ZonePath, TappedNodeShowsTheExercisesDetails) {
  SignInAfterPlacement("tables");
  SetWork({{challenge}});  // with 7 of 10 points, in 61 seconds
  Open();
  app.Tap({*zone->completedExercises.back(), {50, -50}});  // on the node's tick
  app.Wait(0.5);
  Picture("record");
  LearningZonePopup& record = *zone->learningPath->previousExerciseRecordPopup;
  EXPECT_TRUE(record.object->IsActive());
  EXPECT_EQ(record.title->GetText(), "Challenge");
  EXPECT_EQ(record.starsText->GetText(), "1");  // there's a star for every 5 points
  EXPECT_EQ(record.accuracyText->GetText(), "70%");
  EXPECT_EQ(record.timeText->GetText(), "1m 1s");
  EXPECT_EQ(record.completionDateText->GetText(), "10th Mar 2026");
}

TEST_F(ZonePath, SlidingTapOpensTheNodeAndALongerSlideScrolls) {
  SignInAfterPlacement("tables");
  SetWork({{challenge}});
  for (auto [distance, opens] : {std::pair(30.f, true), {60.f, false}}) {
    Open();
    const Ref<SceneObject> node = zone->completedExercises.back();
    app.Drag(node, node->Position() + Vec2(distance, 0));
    app.Wait(0.5);
    EXPECT_EQ(zone->learningPath->previousExerciseRecordPopup->object->IsActive(), opens) << distance;
  }
}

// The menu loads the zone, the test loads it again, and a redraw comes in between. Everything must be drawn only once.
TEST_F(ZonePath, OverlappingLoadsDrawThePathOnce) {
  SignInAfterPlacement("maths");
  SetWork({{}, {xADay, newThisWeek}, {xADay}});
  isOnline = true;  // so that the loads wait for the backend
  TestBackend backend;
  Open(0);
  zone->OnLoad();
  app.Wait(0.02);
  zone->RedrawExercises();
  app.Wait(0.02);
  Task<void> lastLoad = zone->OnLoad();
  Finish(lastLoad);
  app.Wait(3);

  constexpr size_t finished = 3, days = 2;
  EXPECT_EQ(zone->completedExercises.size(), finished);
  EXPECT_EQ(zone->learningPath->displayedExercises->ChildCount(), finished + days + zone->availableExercises.size());
  EXPECT_EQ(zone->learningPath->lineRenderer->Count(), finished) << "the line must go through each finished node once";
  EXPECT_FALSE(zone->learningPath->touchStopper->ActiveSelf());
}

TEST_F(ZonePath, OnlyShowsTheLastMonths) {
  SignInAfterPlacement("maths");
  SetWork({{xADay}});
  Json days = CurrentStateManager::GetJsonProperty("workDuringWeek", productSection);
  const Json exercises = days[size_t(0)]["exercises"];
  for (int daysAgo : {120, 121}) {
    const int64_t start = Days::TodayStart() - daysAgo * Days::length;
    days.Add(Json::Object({{"unixTimestamp", start}, {"exercises", exercises}}));
  }
  Set("workDuringWeek", days);
  Open();
  EXPECT_EQ(Path(), "10 Nov 2025: 10-a-day, Today: 10-a-day, ");
}

TEST_F(ZonePath, IsRedrawnWhenTheAppWakesUpOnAnotherDay) {
  SignInAfterPlacement("maths");
  SetWork({{xADay}});
  Open();
  Clock::SetUtc(Clock::Utc() + std::chrono::days(1));
  app.Wait(4);
  EXPECT_EQ(Path(), "Yesterday: 10-a-day, ");
}

TEST_F(ZonePath, StarsFromAnEarlierWeekDontDelayNewTopics) {
  SignInAfterPlacement("maths", R"(,"starsThisWeek":900)");
  SetWork({{}, {}, {}, {}, {}, {}, {}, {xADay}});
  Open();
  EXPECT_EQ(OfferedExercises(), "xADay newThisWeek");
}

// If a guest improves their score, but closes the app before collecting the stars, both attempts are in the record.
TEST_F(ZonePath, ImprovedExerciseIsOnlyShownOnce) {
  SignInAfterPlacement("maths");
  SetWork({{xADay, xADay}});
  const Json days = CurrentStateManager::GetJsonProperty("workDuringWeek", productSection);
  std::vector<Json> exercises = days[size_t(0)]["exercises"].Items();
  exercises[0].Set("improved", true);
  Json today = days[size_t(0)].Copy();
  today.Set("exercises", ToJson(exercises));
  Set("workDuringWeek", Json::List({today}));
  Open();
  EXPECT_EQ(Path(), "Today: 10-a-day, ");
}
