#include <gmock/gmock.h>
#include <gtest/gtest-spi.h>

#include "engine/input/Pointer.h"
#include "engine/objects/Layouts.h"
#include "engine/objects/Stage.h"
#include "engine/tweens/Tween.h"
#include "engine/values/Clock.h"
#include "support/AppDriver.h"

class HandTest : public testing::Test {
 protected:
  AppDriver app;
  Ref<SceneObject> sheet, lid;
  std::vector<Vec2> path;  // the positions of all drags on the sheet

  HandTest() {
    Layouts::SetSource([](const std::string&) {
      return "<object stretch='0'><shape name='sheet' size='800 800'/><shape name='lid' active='no'/></object>";
    });
    Instantiate({"screen"}, &Stage::Scene());
    sheet = app.Find("sheet");
    lid = app.Find("lid");
    ListenToPointer(*sheet, PointerKind::Drag, sheet.Get(),
                    [this](const PointerEvent& event) { path.push_back(sheet->CanvasToLocal(event.position)); });
    app.Frame();
  }
};

TEST_F(HandTest, StrokePassesEveryPointInSmallSteps) {
  const Vec2 corner = {300, 0}, end = {300, 200};
  // A point can be the middle of an object, a position on it, or a position on the canvas.
  app.Stroke({sheet, {*sheet, corner}, sheet->Position() + end});
  for (size_t i = 1; i < path.size(); ++i) EXPECT_LE(Distance(path[i - 1], path[i]), 20.1f);
  const bool passesCorner = std::ranges::any_of(path, [&](Vec2 position) { return Distance(position, corner) < 0.1f; });
  EXPECT_TRUE(passesCorner);
  EXPECT_LT(Distance(path.back(), end), 0.1f);
  EXPECT_FALSE(Input::IsFingerDown());
}

TEST_F(HandTest, ThrowReleasesAtTheGivenSpeed) {
  const Vec2 velocity = {1200, -600};
  app.Throw("sheet", velocity);
  ASSERT_GE(path.size(), 2u);
  const Vec2 lastStep = path.back() - path[path.size() - 2];
  constexpr int framesPerSecond = 60;
  EXPECT_LT(Distance(lastStep * framesPerSecond, velocity), 1);
}

TEST_F(HandTest, APinchMovesTwoFingersApart) {
  Input::AllowSecondFinger(true);
  app.Pinch(sheet, /*fromGap=*/100, /*toGap=*/500);
  const auto [left, right] = std::ranges::minmax(path, {}, &Vec2::x);
  EXPECT_NEAR(left.x, -250, 0.1);
  EXPECT_NEAR(right.x, 250, 0.1);
  EXPECT_FALSE(Input::IsFingerDown());
}

TEST_F(HandTest, FailsIfAChildCouldNotTouchTheObject) {
  lid->SetActive(true);
  EXPECT_NONFATAL_FAILURE(app.Tap(sheet), "sheet is covered by");
  EXPECT_NONFATAL_FAILURE(app.Drag(sheet, {0, 0}), "is covered by");
  EXPECT_NONFATAL_FAILURE(app.Stroke({sheet, Vec2(0, 0)}), "is covered by");
  EXPECT_NONFATAL_FAILURE(app.Throw("sheet", {100, 0}), "is covered by");

  lid->SetAnchoredPosition({200, 0});  // only covers one of the two fingers
  EXPECT_NONFATAL_FAILURE(app.Pinch(sheet, 400, 100), "is covered by");

  lid->SetAnchoredPosition({2000, 0});
  EXPECT_NONFATAL_FAILURE(app.Tap(lid), "outside the window");
  Destroy(*lid);
  EXPECT_NONFATAL_FAILURE(app.Tap(lid), "destroyed");
}

TEST_F(HandTest, SettleOnlyWaitsForAnimationsThatEnd) {
  Tweens::RotateBy(*lid, 360, 1).Loop(-1);
  Tweens::ScaleTo(*lid, 2, 1).Pause();
  Tweens::ScaleTo(*sheet, 2, 1).Then(sheet.Get(), [this] { Tweens::ScaleTo(*sheet, 3, 1); });
  const double start = Clock::Now();
  app.Settle();
  EXPECT_EQ(sheet->Scale().x, 3);
  EXPECT_LT(Clock::Now() - start, 2.5);

  Tweens::ScaleTo(*sheet, 1, 11);
  EXPECT_NONFATAL_FAILURE(app.Settle(), "10 s");
}
