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
  Memory::ReturnGapsAbove(20);
  sceneIsNew = true;
}

void RunPhysicsSteps() {
  physicsTime += Clock::FrameLength();
  for (; physicsTime > Physics::stepLength - 1e-9; physicsTime -= Physics::stepLength) {
    Physics::Step();
    Tasks::Step(WaitStep::Physics, Clock::Now());
  }
  Physics::ShowBetweenSteps(float(physicsTime / Physics::stepLength));
}

void RunFrame(double seconds, bool isSeen) {
  Clock::BeginFrame(seconds);
  const bool sceneWaits = Scenes::IsLoading();
  Scenes::TakeOver();
  const bool sceneChanges = sceneWaits && !Scenes::IsLoading();
  Platform::DeliverEvents();
  Web::Update();
  if (isSeen) Input::PassPauses(seconds);
  Input::Update();

  Stage::StartNew();
  Stage::Update();
  Tasks::Step(WaitStep::Frame, Clock::Now());
  Tweens::Update(float(Clock::FrameLength()));
  RunPhysicsSteps();
  Stage::StartNew();  // otherwise, new objects would briefly look like their template

  Stage::LateUpdate();
  Stage::StartNew();
  RunLayouts();
  const bool draws = isSeen && drawScreen && Stage::TakeChanged();
  if (draws) drawScreen();

  Tasks::Step(WaitStep::EndOfFrame, Clock::Now());
  Tasks::LogForgottenErrors();
  StoredSettings::WriteIfChanged();
  Stage::FreeDestroyed();
  if (sceneChanges) TidyAfterSceneChange();
  else if (isSeen && !draws && !Tweens::AnyRunning() && std::exchange(sceneIsNew, false)) Memory::ReturnGapsAbove(0);
}
}  // namespace

void FrameLoop::Run(double seconds) { RunFrame(seconds, true); }
void FrameLoop::RunUnseen() { RunFrame(0, false); }

void FrameLoop::SetDrawing(std::function<void()> draw) { drawScreen = std::move(draw); }

double FrameLoop::SecondsUntilNext() {
  if (Stage::IsChanged() || Tweens::AnyRunning() || Physics::AnyMoving() || Scenes::IsLoading() || Web::Pending() > 0)
    return frameLength;
  return std::max(frameLength, Tasks::SecondsToNextWait());
}
