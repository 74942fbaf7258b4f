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
  int collected = 0;

  TargetGaugeTest() {
    Random::Seed(3);
    SceneObject::Create("state", &Stage::Scene())->Add<State>();
    State::currentState = State::GenerateNewCurrentState();
    Set("targetStars", 50);
    Set("starsThisWeek", 20);
    Set("points", 120);
  }
  ~TargetGaugeTest() { State::NullCurrentState(); }

  static void Set(const char* property, int value) { State::SetJsonProperty(property, value, "versioned"); }
  static int Stored(const char* property) { return State::GetJsonProperty(property, "versioned", 0); }

  void Make(bool shown = true) {
    auto object = Instantiate({"rewards/TargetGauge"}, &Stage::Scene());
    object->SetActive(shown);
    gauge = object->Get<TargetGauge>();
    gauge->onStarsCollected.Add(gauge.Get(), [this] { ++collected; });
  }
  void MakeCounter(bool shown = true) {
    Make(shown);
    gauge->starCounterScenes[1] = Scenes::Active();
  }
  // Returns the needle's angle, from -180 to 180 degrees.
  float Needle() const {
    float angle = gauge->targetGaugeNeedle->object->Rotation();
    return angle > 180 ? angle - 360 : angle;
  }
  // Runs frames until the test passes, and returns how many seconds that took.
  template <class Test>
  double WaitUntil(Test test) {
    double seconds = 0;
    for (; seconds < 20 && !test(); seconds += 1 / 60.0) app.Frame();
    return seconds;
  }
};

TEST_F(TargetGaugeTest, NeedleAngleDependsOnStarsAndTarget) {
  Make();
  struct Case {
    int target, stars;
    float angle;
  };
  for (auto [target, stars, angle] : std::vector<Case>{{50, -3, 170},
                                                       {50, 0, 170},
                                                       {50, 2, 170},
                                                       {50, 25, 90},
                                                       {50, 50, 0},
                                                       {50, 51, -14.42f},
                                                       {50, 100, -81.82f},
                                                       {50, 1399, -149.99f},
                                                       {50, 1400, -170},
                                                       {1000, 1, 170},
                                                       {0, 0, 170},
                                                       {0, 10, -49.65f}}) {
    Set("targetStars", target);
    EXPECT_NEAR(Finish(gauge->targetGaugeNeedle->CalculateNeedleAngle(stars)), angle, 0.01f)
        << stars << " of " << target;
  }
}

TEST_F(TargetGaugeTest, DialShowsTheWeeksStars) {
  Set("targetStars", 25);
  Make();
  app.Wait(2.5);
  EXPECT_TRUE(gauge->targetGauge->IsActive());
  EXPECT_FALSE(gauge->starsHUD->IsActive());
  EXPECT_EQ(gauge->halfTargetText->GetText(), "13");
  EXPECT_EQ(gauge->fullTargetText->GetText(), "25");
  EXPECT_EQ(gauge->starText->GetText(), "120");
  EXPECT_NEAR(Needle(), 36, 0.5f);  // 180 - 20 / 25 * 180
}

TEST_F(TargetGaugeTest, StarsMoveTheNeedleOneByOne) {
  Make();
  app.Wait(2);
  gauge->AddStarsToGaugeOrHUD(5, true, 1);
  app.Frame();
  EXPECT_NEAR(Needle(), 126, 0.5f) << "the needle starts where it was before these stars, at 15 of 50";
  WaitUntil([&] { return collected > 0; });
  app.Wait(0.3);
  EXPECT_NEAR(Needle(), 108, 0.5f);
  EXPECT_EQ(gauge->starText->GetText(), "120");
  EXPECT_EQ(Stored("points"), 120);
  EXPECT_EQ(gauge->object->ChildCount(), 4u) << "all flying stars must be gone";

  gauge->AddStarsToGaugeOrHUD(5, false, 1);
  EXPECT_FALSE(gauge->starsFinishedFalling);
  EXPECT_EQ(Stored("points"), 125);
  WaitUntil([&] { return collected > 1; });
  EXPECT_TRUE(gauge->starsFinishedFalling);
  EXPECT_NEAR(Needle(), 90, 0.5f);
}

TEST_F(TargetGaugeTest, CollectingNoStarsEndsQuickly) {
  Make();
  app.Wait(1);
  gauge->AddStarsToGaugeOrHUD(0, true, 1);
  EXPECT_NEAR(WaitUntil([&] { return collected > 0; }), 1.3, 0.05);
  app.Wait(2);
  EXPECT_EQ(collected, 1);
}

// After the placement test, the caller sets the needle, but the gauge must still show the child's own stars.
TEST_F(TargetGaugeTest, HiddenGaugeShowsTheChildsStarsWhenItAppears) {
  Make(false);
  gauge->SetActiveWithoutUpdate();
  gauge->PointNeedleAtStarsValue(10);
  gauge->AddStarsToGaugeOrHUD(10, true, 2);
  app.Wait(0.2);
  EXPECT_NEAR(Needle(), 144, 0.5f);
  EXPECT_EQ(gauge->fullTargetText->GetText(), "50");
  WaitUntil([&] { return Needle() < 143; });
  EXPECT_EQ(gauge->starText->GetText(), "120");
  WaitUntil([&] { return collected > 0; });
  EXPECT_NEAR(Needle(), 108, 0.5f);

  gauge->object->SetActive(false);
  gauge->AddStarsToGaugeOrHUD(1, false, 1);
  WaitUntil([&] { return collected > 1; });
  EXPECT_TRUE(gauge->starsFinishedFalling);
}

TEST_F(TargetGaugeTest, TwoStarAnimationsAtTheSameTimeEndAtTheirSum) {
  MakeCounter();
  app.Wait(1);
  gauge->AddStarsToGaugeOrHUD(4, false, 1);
  app.Wait(0.5);
  gauge->AddStarsToGaugeOrHUD(3, false, 2);
  WaitUntil([&] { return collected == 2; });
  EXPECT_EQ(gauge->pointsText->GetText(), "127");
}

TEST_F(TargetGaugeTest, PurchaseCountsTheStarsDown) {
  MakeCounter(false);
  int bought = 0;
  gauge->ShowHUDAndRemoveStars(10, {gauge.Get(), [&] { ++bought; }}, false);
  app.Wait(0.4);
  EXPECT_TRUE(gauge->starsHUD->IsActive());
  EXPECT_EQ(gauge->pointsText->GetText(), "120");
  app.Wait(0.2);
  EXPECT_EQ(gauge->pointsText->GetText(), "110");
  EXPECT_EQ(bought, 0);
  app.Wait(1);
  EXPECT_FALSE(gauge->object->IsActive());
  EXPECT_EQ(bought, 1);
  EXPECT_EQ(Stored("points"), 120) << "the gauge doesn't store the purchase itself";
}

TEST_F(TargetGaugeTest, OnlySparklesOnceTheTargetIsReached) {
  auto sparkled = [&] {
    bool any = false;
    for (int i = 0; i < 150; ++i, app.Frame())
      for (auto& sparkle : gauge->sparkles) any |= sparkle->IsActive();
    return any;
  };
  Make();
  EXPECT_FALSE(sparkled());
  Set("starsThisWeek", 50);
  gauge->object->SetActive(false);
  gauge->object->SetActive(true);
  EXPECT_TRUE(sparkled());
}
