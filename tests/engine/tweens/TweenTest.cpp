#include <gtest/gtest.h>

#include "engine/objects/Stage.h"
#include "engine/tasks/Waits.h"
#include "engine/tweens/Tween.h"

namespace {
struct TweenFixture : testing::Test {
  Ref<SceneObject> object = SceneObject::Create("object", &Stage::Scene());
  TweenFixture() { object->SetLocalPosition({0, 0}); }
  std::string heard;
  std::function<void()> Say(const char* what) {
    return [this, what] { heard += what; };
  }
  void Run(double seconds) {
    for (int i = 0; i < int(seconds * 60 + 0.5); ++i) Tweens::Update(1 / 60.f);
  }
  void TearDown() override { Stage::Clear(); }
};

Task<void> AwaitTween(Tween tween, std::function<void()> then) {
  co_await tween;
  then();
}
}  // namespace

TEST_F(TweenFixture, SequencePlaysItsPartsInOrder) {
  EngineObject* owner = object.Get();
  TweenSequence sequence(owner);
  sequence.Append(Tweens::MoveLocalXTo(*object, 100, 0.5f).With(Ease::Linear).Then(owner, Say("moved ")))
      .Join(Tweens::ScaleTo(*object, 3, 0.25f))
      .Wait(0.5f)
      .Call(owner, Say("called "))
      .Append(Tweens::MoveLocalXTo(*object, 0, 0.5f).With(Ease::Linear));
  sequence.Then(owner, Say("done "));
  EXPECT_FLOAT_EQ(sequence.Length(), 1.5f);

  Run(0.25);
  EXPECT_NEAR(object->LocalPosition().x, 50, 0.1);
  EXPECT_EQ(object->Scale().x, 3);
  Run(0.5);
  EXPECT_EQ(heard, "moved ");
  Run(0.5);
  EXPECT_NEAR(object->LocalPosition().x, 50, 0.1);
  Run(0.25);
  EXPECT_EQ(heard, "moved called done ");
  EXPECT_FALSE(sequence.IsRunning());
}

TEST_F(TweenFixture, SequenceCanCompleteItselfFromItsOwnCallback) {
  EngineObject* owner = object.Get();
  TweenSequence sequence(owner);
  sequence.Call(owner, [&] { sequence.Complete(); })
      .Append(Tweens::MoveLocalXTo(*object, 80, 5))
      .Call(owner, Say("last "));
  sequence.Then(owner, Say("done "));
  Run(0.02);
  EXPECT_EQ(object->LocalPosition().x, 80);
  EXPECT_EQ(heard, "last done ");
}

TEST_F(TweenFixture, WaitsForAStoppedTweenEndLater) {
  auto tween = Tweens::MoveLocalXTo(*object, 100, 1).Id("keep").Then(object.Get(), Say("never "));
  auto other = Tweens::ScaleTo(*object, 2, 1).WhenStopped(object.Get(), Say("stopped "));
  AwaitTween(other, Say("awaited "));
  Run(0.1);
  Tweens::StopAllBut({"keep"});
  EXPECT_EQ(heard, "stopped ");
  Tasks::Step(WaitStep::Frame);
  EXPECT_EQ(heard, "stopped awaited ");
  EXPECT_TRUE(Tweens::IsTweening(*object));

  Destroy(object);
  Run(2);
  EXPECT_EQ(heard, "stopped awaited ");
}

TEST_F(TweenFixture, LoopGoesThereAndBack) {
  auto loop = Tweens::MoveLocalXTo(*object, 60, 0.5f).With(Ease::Linear).Loop(/*times=*/2, /*pingPong=*/true);
  Run(0.75);
  EXPECT_NEAR(object->LocalPosition().x, 30, 0.1) << "halfway back";
  Run(0.25);
  EXPECT_NEAR(object->LocalPosition().x, 0, 0.001);
  EXPECT_FALSE(loop.IsRunning());
}

TEST_F(TweenFixture, RotationTakesTheShortWay) {
  object->SetRotation(350);
  Tweens::RotateTo(*object, 10, 0.5f).With(Ease::Linear);
  Run(0.25);
  EXPECT_NEAR(object->Rotation(), 0, 0.01) << "not 180";
}

TEST_F(TweenFixture, EndlessLoopStillMovesAfterAWeek) {
  constexpr int forever = -1;
  Tweens::MoveLocalXTo(*object, 100, 2).With(Ease::Linear).Loop(forever, /*pingPong=*/true);
  for (int i = 0; i < 7 * 24; ++i) Tweens::Update(3600);
  for (const float x : {50, 100, 50, 0, 50}) {
    Run(1);
    EXPECT_NEAR(object->LocalPosition().x, x, 0.2);
  }
}

TEST_F(TweenFixture, TweenWithoutDurationIsAppliedInTheNextFrame) {
  Tweens::MoveLocalXTo(*object, 5, 0).Then(object.Get(), Say("done"));
  EXPECT_EQ(object->LocalPosition().x, 0);
  Tweens::Update(0);
  EXPECT_EQ(object->LocalPosition().x, 5);
  EXPECT_EQ(heard, "done");
}
