#include "engine/scenes/FrameLoop.h"

#include <algorithm>
#include <utility>

#include "engine/assets/Catalogue.h"
#include "engine/input/Pause.h"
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
bool sceneIsNew = false;  // true until the screen comes to rest, when there's time to return all free memory

void TidyAfterSceneChange() {
  Assets::FreeUnused();
  Memory::TrimHeapIfGapsExceed(20);
  sceneIsNew = true;
}

void RunPhysicsSteps() {
  physicsTime += Clock::DeltaTime();
  for (; physicsTime > Physics::stepLength - 1e-9; physicsTime -= Physics::stepLength) {
    Physics::Step();
    Tasks::Step(WaitStep::Physics, Clock::Now());
  }
  Physics::InterpolateObjects(float(physicsTime / Physics::stepLength));
}

void RunFrame(double seconds, bool isSeen) {
  Clock::BeginFrame(seconds);
  const bool sceneWaits = Scenes::IsLoading();
  Scenes::RunPendingLoad();
  const bool sceneChanges = sceneWaits && !Scenes::IsLoading();
  Platform::DeliverQueuedEvents();
  Web::Update();
  if (isSeen) Input::AdvanceIgnoreInputTimers(seconds);
  Input::Update();

  Stage::StartNewComponents();
  Stage::Update();
  Tasks::Step(WaitStep::Frame, Clock::Now());
  Tweens::Update(float(Clock::DeltaTime()));
  RunPhysicsSteps();
  Stage::StartNewComponents();  // otherwise, new objects would briefly look like their template

  Stage::LateUpdate();
  Stage::StartNewComponents();
  RunLayouts();
  const bool draws = isSeen && drawScreen && Stage::ConsumeRedrawRequest();
  if (draws) drawScreen();

  Tasks::Step(WaitStep::EndOfFrame, Clock::Now());
  Tasks::LogUnobservedErrors();
  StoredSettings::WriteIfChanged();
  Stage::FreeDestroyedObjects();
  if (sceneChanges) TidyAfterSceneChange();
  else if (isSeen && !draws && !Tweens::IsAnyTweenRunning() && std::exchange(sceneIsNew, false))
    Memory::TrimHeapIfGapsExceed(0);
}
}  // namespace

void FrameLoop::Run(double seconds) { RunFrame(seconds, true); }
void FrameLoop::RunFrameWithoutDrawing() { RunFrame(0, false); }

void FrameLoop::SetDrawCallback(std::function<void()> draw) { drawScreen = std::move(draw); }

double FrameLoop::SecondsUntilNextWork() {
  if (Stage::NeedsRedraw() || Tweens::IsAnyTweenRunning() || Physics::IsAnyBodyMoving() || Scenes::IsLoading() ||
      Web::PendingRequestCount() > 0)
    return frameLength;
  return std::max(frameLength, Tasks::SecondsUntilNextWaitEnds());
}
