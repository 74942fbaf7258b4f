#include "engine/scenes/FrameLoop.h"

#include <algorithm>

#include "engine/assets/Catalogue.h"
#include "engine/input/Pointer.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/Platform.h"
#include "engine/scenes/Scenes.h"
#include "engine/storage/StoredSettings.h"
#include "engine/tasks/Waits.h"
#include "engine/tweens/Tween.h"
#include "engine/ui/Layout.h"
#include "engine/values/Clock.h"
#include "engine/web/WebRequest.h"

namespace {
constexpr double physicsStep = 0.02, frameLength = 1 / 60.0;
double physicsTime = 0;  // that no step has used yet
std::function<void()> drawScreen;

void RunPhysicsSteps() {
  physicsTime += Clock::FrameLength();
  for (; physicsTime > physicsStep - 1e-9; physicsTime -= physicsStep) Tasks::Step(WaitStep::Physics, Clock::Now());
}
}  // namespace

void FrameLoop::Run(double seconds) {
  Clock::BeginFrame(seconds);
  bool sceneChanges = Scenes::IsLoading();
  Scenes::TakeOver();
  Platform::DeliverEvents();
  Web::Update();
  Input::Update();

  Stage::StartNew();
  Stage::Update();
  Tasks::Step(WaitStep::Frame, Clock::Now());
  Tweens::Update(float(Clock::FrameLength()));
  RunPhysicsSteps();
  Stage::StartNew();  // what was made meanwhile would flash in its template's look

  Stage::LateUpdate();
  Stage::StartNew();
  RunLayouts();
  if (drawScreen && Stage::TakeChanged()) drawScreen();

  Tasks::Step(WaitStep::EndOfFrame, Clock::Now());
  Tasks::LogForgottenErrors();
  StoredSettings::WriteIfChanged();
  Stage::FreeDestroyed();
  if (sceneChanges) Assets::FreeUnused();
}

void FrameLoop::SetDrawing(std::function<void()> draw) { drawScreen = std::move(draw); }

double FrameLoop::SecondsUntilNext() {
  if (Stage::IsChanged() || Tweens::AnyRunning() || Scenes::IsLoading() || Web::Pending() > 0) return frameLength;
  return std::max(frameLength, Tasks::SecondsToNextWait());
}
