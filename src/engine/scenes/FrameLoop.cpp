#include "engine/scenes/FrameLoop.h"

#include <algorithm>
#include <utility>

#include "engine/assets/Catalogue.h"
#include "engine/input/IgnoredInput.h"
#include "engine/input/Pointer.h"
#include "engine/objects/Stage.h"
#include "engine/physics/Physics.h"
#include "engine/scenes/Platform.h"
#include "engine/scenes/Scenes.h"
#include "engine/storage/StoredSettings.h"
#include "engine/tasks/Waits.h"
#include "engine/tweens/Tween.h"
#include "engine/ui/Layout.h"
#include "engine/values/Clock.h"
#include "engine/values/Memory.h"
#include "engine/web/WebRequest.h"

namespace {
constexpr double frameLength = 1 / 60.0;
double physicsTime = 0;  // time not yet covered by physics steps
std::function<void()> drawScreen;
bool sceneIsNew = false;  // true until the screen comes to rest

// After a change of scene, returns free memory to the system: straight away if there's a lot of it, and otherwise once
// the screen has come to rest, because then there's time for it.
void FreeMemoryOfLastScene(bool hasSceneChanged, bool isScreenUnchanged) {
  if (hasSceneChanged) {
    Assets::FreeUnused();
    Memory::TrimHeapIfGapsExceed(/*megabytes=*/20);
    sceneIsNew = true;
  } else if (sceneIsNew && isScreenUnchanged && !Tweens::IsAnyTweenRunning()) {
    Memory::TrimHeapIfGapsExceed(/*megabytes=*/0);
    sceneIsNew = false;
  }
}

void RunPhysicsSteps() {
  constexpr double tolerance = 1e-9;  // for rounding errors
  physicsTime += Clock::DeltaTime();
  while (physicsTime > Physics::stepLength - tolerance) {
    Physics::Step();
    Tasks::Step(WaitStep::Physics);
    physicsTime -= Physics::stepLength;
  }
  Physics::InterpolateObjects(float(physicsTime / Physics::stepLength));
}

// Returns true if a load has ended.
bool RunPendingLoad() {
  const bool wasLoading = Scenes::IsLoading();
  Scenes::RunPendingLoad();
  return wasLoading && !Scenes::IsLoading();
}

void AdvanceGame() {
  Stage::StartNewComponents();
  Stage::Update();
  Tasks::Step(WaitStep::Frame);
  Tweens::Update(float(Clock::DeltaTime()));
  RunPhysicsSteps();
  Stage::StartNewComponents();  // otherwise, new objects would miss this frame's LateUpdate
  Stage::LateUpdate();
  Stage::StartNewComponents();  // otherwise, objects from LateUpdate would be drawn before their Start
}

void RunFrame(double seconds, bool isSeen) {
  Clock::BeginFrame(seconds);
  const bool hasSceneChanged = RunPendingLoad();
  Platform::DeliverQueuedEvents();
  Web::Update();
  if (isSeen) Input::AdvanceIgnoreInputTimers(seconds);
  Input::Update();

  AdvanceGame();
  RunLayouts();
  const bool canDraw = isSeen && drawScreen;
  const bool draws = canDraw && Stage::NeedsRedraw();
  if (draws) {
    Stage::ConsumeRedrawRequest();
    drawScreen();
  }

  Tasks::Step(WaitStep::EndOfFrame);
  Tasks::LogUnobservedErrors();
  StoredSettings::WriteIfChanged();
  Stage::FreeDestroyedObjects();
  FreeMemoryOfLastScene(hasSceneChanged, /*isScreenUnchanged=*/isSeen && !draws);
}
}  // namespace

void FrameLoop::Run(double seconds) { RunFrame(seconds, /*isSeen=*/true); }
void FrameLoop::RunFrameWithoutDrawing() { RunFrame(0, /*isSeen=*/false); }

void FrameLoop::SetDrawCallback(std::function<void()> draw) { drawScreen = std::move(draw); }

double FrameLoop::SecondsUntilNextWork() {
  const bool isBusy = Stage::NeedsRedraw() || Tweens::IsAnyTweenRunning() || Physics::IsAnyBodyMoving() ||
                      Scenes::IsLoading() || Web::PendingRequestCount() > 0;
  return isBusy ? frameLength : std::max(frameLength, Tasks::SecondsUntilNextWaitEnds());
}
