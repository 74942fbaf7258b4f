#include <gtest/gtest.h>

#include "core/BuildSettings.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/Scenes.h"
#include "engine/values/Random.h"
#include "rewards/TargetGauge.h"
#include "state/document/CurrentStateManager.h"
#include "support/AppDriver.h"
#include "support/Finish.h"

// A child who has 20 of this week's 50 stars, and 120 stars to spend.
class TargetGaugeTest : public testing::Test {
 protected:
  using State = CurrentStateManager;
  AppDriver app;
  Ref<TargetGauge> gauge;
  int timesCollected = 0;

  TargetGaugeTest() {
    Random::Seed(3);
    SceneObject::Create("state", &Stage::Scene())->Add<State>();
    State::currentState = State::GenerateNewCurrentState();
    Set("targetStars", 50);
    Set("starsThisWeek", 20);
    Set("points", 120);
  }
  ~TargetGaugeTest() { State::NullCurrentState(); }

  static void Set(const char* property, int value) { State::SetJsonProperty(property, value, productSection); }
  static int Stored(const char* property) { return State::GetJsonProperty(property, productSection, 0); }

  void CreateDial(bool isShown = true) {
    const Ref<SceneObject> object = Instantiate({"rewards/TargetGauge"}, &Stage::Scene());
    object->SetActive(isShown);
    gauge = object->Get<TargetGauge>();
    gauge->onStarsCollected.Add(gauge.Get(), [this] { ++timesCollected; });
  }
  void CreateCounter(bool isShown = true) {
    CreateDial(isShown);
    gauge->starCounterScenes[1] = Scenes::Active();  // makes it a counter
  }
  void CollectStoredStars(int count, int speedFactor = 1) {
    gauge->AddStarsToGaugeOrHUD(count, /*starsAlreadyAdded=*/true, speedFactor);
  }
  void CollectNewStars(int count, int speedFactor = 1) {
    gauge->AddStarsToGaugeOrHUD(count, /*starsAlreadyAdded=*/false, speedFactor);
  }
  // Returns the needle's angle, from -180 to 180 degrees. It's 90 halfway to the target, and 0 at the target.
  float NeedleAngle() const {
    const float angle = gauge->targetGaugeNeedle->object->Rotation();
    return angle > 180 ? angle - 360 : angle;
  }
  // Runs frames until the condition is true, and returns how many seconds that took.
  template <class Condition>
  double WaitUntil(Condition condition) {
    double seconds = 0;
    for (; seconds < 20 && !condition(); seconds += 1 / 60.0) app.Frame();
    return seconds;
  }
};

TEST_F(TargetGaugeTest, NeedleAngleDependsOnStarsAndTarget) {
  CreateDial();
  constexpr float beginningOfDial = 170, endOfDial = -170;
  const struct {
    int target, stars;
    float angle;
  } cases[] = {{50, -3, beginningOfDial},
               {50, 0, beginningOfDial},
               {50, 2, beginningOfDial},  // too few to leave it
               {50, 25, 90},              // up to the target, the needle turns evenly
               {50, 50, 0},
               {50, 51, -14.42f},  // beyond the target, it turns more and more slowly, on a logarithmic scale
               {50, 100, -81.82f},
               {50, 1399, -149.99f},
               {50, 1400, endOfDial},  // jumps to the end
               {1000, 1, beginningOfDial},
               {0, 0, beginningOfDial},
               {0, 10, -49.65f}};  // without a target, every star is beyond it
  for (const auto& [target, stars, angle] : cases) {
    Set("targetStars", target);
    EXPECT_NEAR(Finish(gauge->targetGaugeNeedle->CalculateNeedleAngle(stars)), angle, 0.01f)
        << stars << " of " << target;
  }
}

TEST_F(TargetGaugeTest, DialShowsTheWeeksStars) {
  Set("targetStars", 25);
  CreateDial();
  app.Wait(2.5);
  EXPECT_TRUE(gauge->targetGauge->IsActive());
  EXPECT_FALSE(gauge->starsHUD->IsActive());
  EXPECT_EQ(gauge->halfTargetText->GetText(), "13");
  EXPECT_EQ(gauge->fullTargetText->GetText(), "25");
  EXPECT_EQ(gauge->starText->GetText(), "120");
  EXPECT_NEAR(NeedleAngle(), 36, 0.5f);  // 180 - 20 / 25 * 180
}

TEST_F(TargetGaugeTest, NeedleMovesWhileTheCollectedStarsLand) {
  CreateDial();
  app.Wait(2);
  const size_t partCount = gauge->object->ChildCount();
  CollectStoredStars(5);
  app.Frame();
  EXPECT_NEAR(NeedleAngle(), 126, 0.5f) << "the needle starts where it was before these stars, at 15 of 50";
  WaitUntil([&] { return timesCollected > 0; });
  app.Wait(0.3);
  EXPECT_NEAR(NeedleAngle(), 108, 0.5f) << "20 of 50";
  EXPECT_EQ(gauge->starText->GetText(), "120");
  EXPECT_EQ(Stored("points"), 120);
  EXPECT_EQ(gauge->object->ChildCount(), partCount) << "all flying stars must be gone";
}

TEST_F(TargetGaugeTest, NewStarsAreStoredBeforeTheyHaveLanded) {
  CreateDial();
  app.Wait(2);
  CollectNewStars(5);
  EXPECT_FALSE(gauge->starsFinishedFalling);
  EXPECT_EQ(Stored("points"), 125);
  WaitUntil([&] { return timesCollected > 0; });
  EXPECT_TRUE(gauge->starsFinishedFalling);
  EXPECT_NEAR(NeedleAngle(), 90, 0.5f) << "25 of 50";
}

TEST_F(TargetGaugeTest, CollectingNoStarsTakesAsLongAsOneFlight) {
  constexpr double longestFlight = 1.3;  // the gauge always waits this long for the last star
  CreateDial();
  app.Wait(1);
  CollectStoredStars(0);
  EXPECT_NEAR(WaitUntil([&] { return timesCollected > 0; }), longestFlight, 0.05);
  app.Wait(2);
  EXPECT_EQ(timesCollected, 1);
}

// After the placement test, the caller sets the needle, but the gauge must still show the child's own stars.
TEST_F(TargetGaugeTest, HiddenGaugeShowsTheChildsStarsWhenItAppears) {
  CreateDial(/*isShown=*/false);
  gauge->SetActiveWithoutUpdate();
  gauge->PointNeedleAtStarsValue(10);
  CollectStoredStars(10, /*speedFactor=*/2);
  app.Wait(0.2);
  EXPECT_NEAR(NeedleAngle(), 144, 0.5f) << "10 of 50";
  EXPECT_EQ(gauge->fullTargetText->GetText(), "50");
  WaitUntil([&] { return NeedleAngle() < 143; });
  EXPECT_EQ(gauge->starText->GetText(), "120");
  WaitUntil([&] { return timesCollected > 0; });
  EXPECT_NEAR(NeedleAngle(), 108, 0.5f) << "20 of 50";
}

TEST_F(TargetGaugeTest, StarsCanBeCollectedWhileTheGaugeIsHidden) {
  CreateDial();
  app.Wait(1);
  gauge->object->SetActive(false);
  CollectNewStars(1);
  WaitUntil([&] { return timesCollected > 0; });
  EXPECT_TRUE(gauge->starsFinishedFalling);
}

TEST_F(TargetGaugeTest, TwoStarAnimationsAtTheSameTimeEndAtTheirSum) {
  CreateCounter();
  app.Wait(1);
  CollectNewStars(4);
  app.Wait(0.5);
  CollectNewStars(3, /*speedFactor=*/2);
  WaitUntil([&] { return timesCollected == 2; });
  EXPECT_EQ(gauge->pointsText->GetText(), "127");
}

TEST_F(TargetGaugeTest, PurchaseCountsTheStarsDown) {
  CreateCounter(/*isShown=*/false);
  int timesCalledBack = 0;
  gauge->ShowHUDAndRemoveStars(10, {gauge.Get(), [&] { ++timesCalledBack; }}, /*keep=*/false);
  app.Wait(0.4);
  EXPECT_TRUE(gauge->starsHUD->IsActive());
  EXPECT_EQ(gauge->pointsText->GetText(), "120");
  app.Wait(0.2);
  EXPECT_EQ(gauge->pointsText->GetText(), "110");
  EXPECT_EQ(timesCalledBack, 0);

  app.Wait(1);
  EXPECT_FALSE(gauge->object->IsActive());
  EXPECT_EQ(timesCalledBack, 1);
  EXPECT_EQ(Stored("points"), 120) << "the gauge doesn't store the purchase itself";
}

TEST_F(TargetGaugeTest, OnlySparklesOnceTheTargetIsReached) {
  // Runs 2.5 seconds, and returns true if a sparkle has appeared.
  auto watchForSparkles = [&] {
    bool hasSparkled = false;
    for (int frame = 0; frame < 150; ++frame) {
      for (const Ref<SceneObject>& sparkle : gauge->sparkles) hasSparkled |= sparkle->IsActive();
      app.Frame();
    }
    return hasSparkled;
  };
  CreateDial();
  EXPECT_FALSE(watchForSparkles());

  Set("starsThisWeek", 50);
  gauge->object->SetActive(false);
  gauge->object->SetActive(true);
  EXPECT_TRUE(watchForSparkles());
}
