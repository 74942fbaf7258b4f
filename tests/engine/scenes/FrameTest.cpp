#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/objects/Stage.h"
#include "engine/scenes/Application.h"
#include "engine/scenes/FrameLoop.h"
#include "engine/scenes/Platform.h"
#include "engine/tasks/Waits.h"
#include "engine/tweens/Tween.h"

namespace {
std::string frameLog;

class FrameShyPart : public Component {
 public:
  void Start() override { object->SetActive(false); }
};
COMPONENT(FrameShyPart)

// Creates an object that hides itself when it starts. That object creates the next one, and so on, `depth` times.
class FrameMaker : public Component {
 public:
  int depth = 0;
  bool isLate = false;  // creates the first object in LateUpdate, not in Start
  void Make() {
    const auto made = SceneObject::Create("shy", &Stage::Scene());
    if (depth > 0) made->Add<FrameMaker>()->depth = depth - 1;
    made->Add<FrameShyPart>();
  }
  void Start() override {
    if (!isLate) Make();
  }
  void LateUpdate() override {
    if (isLate) Make();
    isLate = false;
  }
};
COMPONENT(FrameMaker)

class FrameHearer : public Component, public HandlesPause {
 public:
  void OnPauseChanged(bool paused) override { frameLog += object->name + (paused ? ":pause " : ":resume "); }
};
COMPONENT(FrameHearer)

Task<void> CountSteps(std::shared_ptr<int> count, WaitStep step) {
  while (true) {
    co_await StepWait(step);
    ++*count;
  }
}

struct FrameFixture : testing::Test {
  void SetUp() override { frameLog.clear(); }
  void TearDown() override {
    FrameLoop::SetDrawCallback(nullptr);
    Stage::Clear();
    Platform::Reset();
  }
  static void Step() { FrameLoop::Run(1 / 60.0); }
};
}  // namespace

TEST_F(FrameFixture, ObjectThatHidesItselfInStartIsNeverDrawn) {
  int drawings = 0, flashes = 0;
  FrameLoop::SetDrawCallback([&] {
    ++drawings;
    for (auto& object : Stage::Scene().Children()) {
      if (object->name == "shy" && object->IsActive()) ++flashes;
    }
  });

  // A tween creates the object.
  const auto owner = SceneObject::Create("owner", &Stage::Scene());
  Step();
  Tweens::MoveLocalXTo(*owner, 10, 0.01f).Then(owner.Get(), [] {
    SceneObject::Create("shy", &Stage::Scene())->Add<FrameShyPart>();
  });
  Step();

  // Another object creates it, in Start or in LateUpdate. Its own Start creates the next one, and so on.
  for (bool isLate : {false, true}) {
    const auto maker = SceneObject::Create("maker", &Stage::Scene())->Add<FrameMaker>();
    maker->depth = 3;
    maker->isLate = isLate;
    for (int i = 0; i < 3; ++i) Step();
  }
  EXPECT_EQ(flashes, 0);
  EXPECT_GE(drawings, 3);
}

TEST_F(FrameFixture, SystemEventsArriveInOrder) {
  SceneObject::Create("lasting", &Stage::Lasting())->Add<FrameHearer>();
  SceneObject::Create("screen", &Stage::Scene())->Add<FrameHearer>();
  Platform::onLinkOpened.Add(&Stage::Scene(), [](std::string link) { frameLog += link + " "; });
  Platform::QueuePauseEvent(true);
  Step();
  Platform::QueuePauseEvent(false);
  Platform::QueueLinkEvent("link");
  Step();
  EXPECT_EQ(frameLog, "screen:pause lasting:pause link screen:resume lasting:resume ")
      << "the link comes first, because the app follows it when it resumes";
}

TEST_F(FrameFixture, PhysicsStepsAndEndOfFrameWaitsRunEvenIfNothingIsDrawn) {
  auto physicsSteps = std::make_shared<int>(0);
  auto endsOfFrames = std::make_shared<int>(0);
  CountSteps(physicsSteps, WaitStep::Physics);
  CountSteps(endsOfFrames, WaitStep::EndOfFrame);
  for (int i = 0; i < 60; ++i) Step();
  EXPECT_NEAR(*physicsSteps, 50, 1) << "physics runs 50 times a second, whatever the frame rate";
  EXPECT_EQ(*endsOfFrames, 60);
  Tasks::CancelOwnerless();
}

TEST_F(FrameFixture, SleepingAppWakesUpOnTime) {
  Application app({.title = "Test", .window = Window::Kind::Offscreen});
  app.RunFrame(0);
  After(1, &Stage::Lasting(), [] {
    SDL_Event quit = {};
    quit.type = SDL_QUIT;
    SDL_PushEvent(&quit);
  });

  const Uint64 start = SDL_GetTicks64();
  app.Run();
  const Uint64 milliseconds = SDL_GetTicks64() - start;
  EXPECT_GE(milliseconds, 900u);
  EXPECT_LT(milliseconds, 2500u);
}
