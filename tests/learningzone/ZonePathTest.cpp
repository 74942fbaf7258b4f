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
    std::string path;
    for (const Ref<SceneObject>& part : zone->learningPath->displayedExercises->Children()) {
      if (part->name.starts_with("DateLine ")) path += part->name.substr(9) + ": ";
      else if (auto activity = part->Get<LearningZoneActivity>()) path += activity->ActivityName + ", ";
    }
    return path;
  }
};

}  // namespace

TEST_F(ZonePath, ShowsFinishedAndUpcomingExercisesInAllProducts) {
  const std::vector<std::vector<int>> dailyExercises = {{}, {1, 0}, {3}, {7, 1, 99}, {0}, {1, 15}};
  const std::vector<std::vector<int>> tables = {{}, {9}, {10, 9}, {7}}, spelling = {{5}, {}, {6, 2}};
  struct {
    std::string product;
    std::vector<std::vector<int>> work;
    std::string path, offered;
  } cases[] = {
      {"maths", dailyExercises,
       "Thursday: 10-a-day, Find my level 0/2, Saturday: Tricky questions, 10-a-day, Sunday: Assignments, Yesterday: "
       "10-a-day, ",
       "xADay newThisWeek trickyQuestions"},
      {"english", dailyExercises,
       "Thursday: 10-a-day, Find my level 0/2, Saturday: Tricky questions, 10-a-day, Sunday: Assignments, Yesterday: "
       "10-a-day, ",
       "xADay newThisWeek trickyQuestions"},
      {"tables", tables, "Saturday: Tricky questions, Sunday: Challenge, Learn, Yesterday: Learn, ", "learn challenge"},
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
    EXPECT_TRUE(zone->sceneLoaded);
    EXPECT_FALSE(zone->learningPath->touchStopper->ActiveSelf());
    EXPECT_FLOAT_EQ(zone->learningPath->messageArea->Opacity(), 1);
    EXPECT_FLOAT_EQ(zone->completedExercises.back()->LocalPosition().y, 0);
  }
}

TEST_F(ZonePath, TodaysNodesAndTheLastFinishedOneStayVisibleAfterAResize) {
  SignInAfterPlacement("maths");
  SetWork({{}, {1, 0}, {3}, {7, 1}, {0}, {1, 3}});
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
  SetWork({{1}});
  Open();
  EXPECT_GT(zone->completedExercises.back()->Corners()[0].x, 0);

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
  SetWork({{10}});
  Open();
  app.Tap({*zone->completedExercises.back(), {50, -50}});  // on the node's tick
  app.Wait(0.5);
  Picture("record");
  LearningZonePopup& record = *zone->learningPath->previousExerciseRecordPopup;
  EXPECT_TRUE(record.object->IsActive());
  EXPECT_EQ(record.title->GetText(), "Challenge");
  EXPECT_EQ(record.starsText->GetText(), "1");  // 7 points make 1 star, at 5 points each
  EXPECT_EQ(record.accuracyText->GetText(), "70%");
  EXPECT_EQ(record.timeText->GetText(), "1m 1s");
  EXPECT_EQ(record.completionDateText->GetText(), "10th Mar 2026");
}

TEST_F(ZonePath, SlidingTapOpensTheNodeAndALongerSlideScrolls) {
  SignInAfterPlacement("tables");
  SetWork({{10}});
  for (auto [way, opens] : {std::pair(30.f, true), {60.f, false}}) {
    Open();
    const Ref<SceneObject> node = zone->completedExercises.back();
    app.Drag(node, node->Position() + Vec2(way, 0));
    app.Wait(0.5);
    EXPECT_EQ(zone->learningPath->previousExerciseRecordPopup->object->IsActive(), opens) << way;
  }
}

// The menu loads the zone, the test loads it again, and a redraw comes in between. Everything must be drawn only once.
TEST_F(ZonePath, OverlappingLoadsDrawThePathOnce) {
  SignInAfterPlacement("maths");
  SetWork({{}, {1, 2}, {1}});
  isOnline = true;  // so that the loads wait for the backend
  TestBackend backend;
  Open(0);
  zone->OnLoad();
  app.Wait(0.02);
  zone->RedrawExercises();
  app.Wait(0.02);
  Task<void> last = zone->OnLoad();
  Finish(last);
  app.Wait(3);
  EXPECT_EQ(zone->completedExercises.size(), 3);
  EXPECT_EQ(zone->learningPath->displayedExercises->ChildCount(), 3 + 2 + zone->availableExercises.size());
  EXPECT_EQ(zone->learningPath->lineRenderer->Count(), 3);
  EXPECT_FALSE(zone->learningPath->touchStopper->ActiveSelf());
}

TEST_F(ZonePath, OnlyShowsTheLastMonths) {
  SignInAfterPlacement("maths");
  SetWork({{1}});
  Json days = CurrentStateManager::GetJsonProperty("workDuringWeek", "versioned");
  for (int daysAgo : {120, 121}) {
    days.Add(Json::Object(
        {{"unixTimestamp", Days::TodayStart() - daysAgo * Days::length}, {"exercises", days[size_t(0)]["exercises"]}}));
  }
  Set("workDuringWeek", days);
  Open();
  EXPECT_EQ(Path(), "10 Nov 2025: 10-a-day, Today: 10-a-day, ");
}

TEST_F(ZonePath, IsRedrawnWhenTheAppWakesUpOnAnotherDay) {
  SignInAfterPlacement("maths");
  SetWork({{1}});
  Open();
  Clock::SetUtc(Clock::Utc() + std::chrono::days(1));
  app.Wait(4);
  EXPECT_EQ(Path(), "Yesterday: 10-a-day, ");
}

TEST_F(ZonePath, StarsFromAnEarlierWeekDontDelayNewTopics) {
  SignInAfterPlacement("maths", R"(,"starsThisWeek":900)");
  SetWork({{}, {}, {}, {}, {}, {}, {}, {1}});
  Open();
  EXPECT_EQ(OfferedExercises(), "xADay newThisWeek");
}

// If a guest improves their score, but closes the app before collecting the stars, both attempts are in the record.
TEST_F(ZonePath, ImprovedExerciseIsOnlyShownOnce) {
  SignInAfterPlacement("maths");
  SetWork({{1, 1}});
  const Json days = CurrentStateManager::GetJsonProperty("workDuringWeek", "versioned");
  std::vector<Json> exercises = days[size_t(0)]["exercises"].Items();
  exercises[0].Set("improved", true);
  Json today = days[size_t(0)].Copy();
  today.Set("exercises", ToJson(exercises));
  Set("workDuringWeek", Json::List({today}));
  Open();
  EXPECT_EQ(Path(), "Today: 10-a-day, ");
}
