#include "engine/SmallStage.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/tweens/Tween.h"

namespace {
struct TweenControl : SmallStage {
  Ref<SceneObject> game, piece, dialog;
  void SetUp() override {
    SmallStage::SetUp();
    Show(R"(<object name="game"><image name="piece" opacity="1"/></object><object name="dialog"/>)");
    game = Stage::Find("game");
    piece = Stage::Find("piece");
    dialog = Stage::Find("dialog");
  }
  static Tween Slide(const Ref<SceneObject>& object, float x, float seconds) {
    return Tweens::MoveLocalXTo(*object, x, seconds).With(Ease::Linear);
  }
  static float X(const Ref<SceneObject>& object) { return std::round(object->LocalPosition().x); }
};
}  // namespace

TEST_F(TweenControl, TweensBelowAnObjectCanBePausedSpedUpAndStopped) {
  Tweens::SetSpeedInSubtree(*game, 2);
  TweenSequence(game.Get()).Append(Slide(piece, 1000, 10));
  Tweens::FadeTo(*piece->Get<Image>(), 0, 10).With(Ease::Linear);
  Tweens::ScaleTo(*piece, 2, 1).Pause();
  Slide(dialog, 1000, 10);
  Wait(1);
  Tweens::PauseInSubtree(*game);
  Wait(1);
  EXPECT_EQ(X(piece), 200) << "a second at double speed, and then a pause";

  Tweens::ResumeInSubtree(*game);
  Tweens::SetSpeedInSubtree(*game, 1);
  Wait(1);
  Tweens::StopInSubtree(*game);
  Wait(1);
  EXPECT_EQ(X(piece), 300) << "another second, at normal speed";
  EXPECT_NEAR(piece->Get<Image>()->Opacity(), 0.7, 0.01);
  EXPECT_EQ(piece->Scale().x, 1) << "a tween that was paused separately stays paused";
  EXPECT_EQ(X(dialog), 400) << "the dialog isn't below the game, so it moved all the time";
}

TEST_F(TweenControl, PunchSwingsBothWaysAndEndsWhereItStarted) {
  const float firstSwing = 8, swingsPerSecond = 10, seconds = 0.5f;
  const float secondSwing = firstSwing * 0.8f;  // there are five swings, and each is smaller by a fifth of the first
  for (float elasticity : {1.f, 0.f}) {
    piece->SetRotation(90);
    float smallest = 90, largest = 90;
    const Tween punch = Tweens::PunchRotation(*piece, firstSwing, seconds, int(swingsPerSecond), elasticity);
    while (punch.IsRunning()) {
      smallest = std::min(smallest, piece->Rotation());
      largest = std::max(largest, piece->Rotation());
      Wait(1 / 60.0);
    }
    EXPECT_NEAR(largest, 90 + firstSwing, 0.5);
    EXPECT_NEAR(smallest, 90 - secondSwing * elasticity, 0.5);
    EXPECT_EQ(piece->Rotation(), 90);
  }
}

TEST_F(TweenControl, ColourAndOpacityAreTweened) {
  Tweens::ColorTo(*piece->Get<Image>(), Color::Hex(0xFF0000, 0.5f), 1);
  Tweens::FadeTo(*piece->Get<Group>(), 0.25f, 1);
  Wait(1.1);
  EXPECT_EQ(piece->Get<Image>()->GetColor(), Color::Hex(0xFF0000, 0.5f));
  EXPECT_EQ(piece->Get<Group>()->Opacity(), 0.25f);
}

TEST_F(TweenControl, KeptSequenceCanPlayBackwardsFromItsCurrentPosition) {
  // The piece goes to 100 in the first second, and to 300 in the next. It's sent back on its way, or after its arrival.
  constexpr double length = 2;
  for (double secondsPlayed : {1.5, 3.0}) {
    std::string heard;
    TweenSequence sequence(game.Get());
    sequence.Append(Slide(piece, 100, 1)).Append(Slide(piece, 300, 1)).Keep();
    sequence.WhenBackAtStart(game.Get(), [&] { heard += "start"; });

    Wait(secondsPlayed);
    sequence.PlayBackwards();
    double position = std::min(secondsPlayed, length);
    auto waitUntilBackAt = [&](double seconds) {
      Wait(position - seconds);
      position = seconds;
    };
    waitUntilBackAt(1.25);
    EXPECT_EQ(X(piece), 150) << "a quarter of the way from 100 to 300";
    waitUntilBackAt(0.5);
    EXPECT_EQ(X(piece), 50);
    EXPECT_EQ(heard, "");
    Wait(0.6);  // a little longer than needed
    EXPECT_EQ(X(piece), 0);
    EXPECT_EQ(heard, "start");
    EXPECT_FALSE(sequence.IsRunning());
  }
}

TEST_F(TweenControl, PlayingBackwardsSkipsDestroyedObjects) {
  TweenSequence sequence(game.Get());
  sequence.Append(Slide(dialog, 100, 1)).Append(Slide(piece, 100, 1)).Keep();
  Wait(2.5);
  Destroy(piece);
  Wait(0.1);
  sequence.PlayBackwards();
  Wait(2.1);
  EXPECT_EQ(X(dialog), 0);
}

TEST_F(TweenControl, SequenceCanLoopThereAndBack) {
  constexpr int forever = -1;
  TweenSequence(game.Get()).Append(Slide(piece, 100, 1)).Append(Slide(piece, 300, 1)).Loop(forever, /*pingPong=*/true);
  Wait(0.5);
  for (float x : {50, 200, 200, 50, 50, 200}) {
    EXPECT_EQ(X(piece), x);
    Wait(1);
  }
}
