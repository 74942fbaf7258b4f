#include "driver/Hand.h"

#include "driver/ScopedTapPause.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/input/IgnoredInput.h"
#include "engine/input/Pointer.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/Scenes.h"
#include "engine/tweens/FiniteTweens.h"
#include "engine/values/Chars.h"
#include "engine/web/WebRequest.h"

namespace {
constexpr double driverFrame = 1 / 60.0;
constexpr int framesPerMove = 6;
constexpr Vec2 nowhere = {-1, -1};

Vec2 PositionIn(const SceneObject& object, std::optional<Vec2> local) {
  return object.LocalToCanvas().Point(local.value_or(object.LocalRect().Centre()));
}

// Set by ScopedTapPause.
std::optional<double> pauseBetweenTaps;
double sinceLift = 0;
}  // namespace

ScopedTapPause::ScopedTapPause(double pause) { pauseBetweenTaps = pause; }
ScopedTapPause::~ScopedTapPause() { pauseBetweenTaps.reset(); }

// --- Time

void Hand::Step(double seconds) {
  while (Web::PendingRequestCount() > 0) {
    Web::Wait(0.1);
    RunFrame(0);
  }
  RunFrame(seconds);
  sinceLift += seconds;
}

void Hand::Wait(double seconds) {
  for (double left = seconds; left > driverFrame / 2; left -= sixtiethsPerFrame * driverFrame) {
    const long sixtiethsLeft = std::lround(left / driverFrame);
    Step(std::min<long>(sixtiethsPerFrame, sixtiethsLeft) * driverFrame);
  }
}

void Hand::Settle() {
  for (int frames = 0; frames < 100; ++frames) {
    Step(0.1);
    const bool isMoving = Scenes::IsLoading() || Tweens::IsAnyFiniteTweenRunning() || Input::IgnoresKeys();
    if (!isMoving) return;
  }
  ReportFailure("the screen is still moving after 10 s");
}

// --- Finding targets

// Looks up a name, or a path such as "Row3/CapsLock".
static Ref<SceneObject> Lookup(const std::string& name) {
  const size_t slash = name.find('/');
  const Ref<SceneObject> first = Stage::Find(name.substr(0, slash));
  const bool isPath = slash != name.npos;
  if (!first || !isPath) return first;
  return first->Find(name.substr(slash + 1));
}

Ref<SceneObject> Hand::Find(const std::string& name) {
  Ref<SceneObject> found = Lookup(name);
  if (!found) ReportFailure("there is no " + name);
  return found;
}

Ref<SceneObject> Hand::ObjectOf(const Target& target) {
  if (!target.name.empty()) return Find(target.name);
  if (!target.object) ReportFailure("the finger's target is missing or destroyed");
  return target.object;
}

Vec2 Hand::TargetPosition(const Target& target) {
  if (target.canvas) return *target.canvas;
  Ref<SceneObject> object = ObjectOf(target);
  return object ? PositionIn(*object, target.local) : nowhere;
}

// Returns why a finger at this position doesn't reach the object, or "" if it does.
static std::string TouchProblem(const SceneObject& object, Vec2 position) {
  const Ref<SceneObject> hit = Input::TopmostObjectAt(position);
  const Rect window(0, 0, Stage::Size().x, Stage::Size().y);
  if (!object.IsActive()) return "is hidden";
  if (!window.Contains(position)) return "is outside the window";
  if (!hit) return "can't be touched";
  if (!hit->IsInSubtreeOf(object)) return "is covered by " + hit->Path();
  return "";
}

Vec2 Hand::TouchPoint(const Target& target, Vec2 offset) {
  if (target.canvas) return *target.canvas + offset;
  const Ref<SceneObject> object = ObjectOf(target);
  if (!object) return nowhere;

  const std::string name = target.name.empty() ? object->Path() : target.name;
  const Vec2 position = PositionIn(*object, target.local) + offset;
  const std::string problem = TouchProblem(*object, position);
  if (!problem.empty()) ReportFailure(name + " " + problem);
  return position;
}

// --- One finger

// Doesn't wait if the target is in a dialog that's closing, because its buttons won't take presses any more.
void Hand::WaitUntilPressesAccepted(const Target& target) {
  if (pauseBetweenTaps) {  // a ScopedTapPause is there, so the test wants to notice presses that the app ignores
    while (sinceLift < *pauseBetweenTaps + driverFrame / 2) Frame();
    return;
  }

  const Ref<SceneObject> object = target.name.empty() ? target.object : Lookup(target.name);
  if (!object) return;
  for (const SceneObject* parent = object.Get(); parent; parent = parent->Parent()) {
    const Ref<Group> group = parent->Get<Group>();
    const bool isClosing = group && !group->interactable;
    if (isClosing) return;
  }
  while (object && Input::IgnoresPressAt(PositionIn(*object, target.local))) Frame();
}

void Hand::Press(const Target& target) {
  WaitUntilPressesAccepted(target);
  finger = TouchPoint(target);
  Input::ReportPointerPressed(0, finger);
  Frame();
}

void Hand::MoveFinger(Vec2 to, int frames) {
  Vec2 start = finger;
  for (int i = 1; i <= frames; ++i) {
    finger = Lerp(start, to, float(i) / float(frames));
    Input::ReportPointerMoved(0, finger);
    Frame();
  }
}

void Hand::MoveTo(const Target& target) { MoveFinger(TargetPosition(target), framesPerMove); }

void Hand::Release() {
  Input::ReportPointerReleased(0, finger);
  Frame();
  sinceLift = 0;
}

void Hand::Tap(const Target& target) {
  Press(target);
  Release();
}

void Hand::Drag(const Target& from, const Target& to) {
  const Vec2 goal = TargetPosition(to);
  Press(from);
  MoveTo(goal);
  Release();
}

void Hand::Stroke(const std::vector<Target>& points) {
  constexpr float maxStep = 20;
  if (points.empty()) return ReportFailure("a stroke needs a place to begin");
  Press(points.front());
  for (size_t i = 1; i < points.size(); ++i) {
    const Vec2 next = TargetPosition(points[i]);
    const int frames = int(std::ceil(Distance(finger, next) / maxStep));
    MoveFinger(next, frames);
  }
  Release();
}

void Hand::Throw(const Target& target, Vec2 velocity) {
  Press(target);
  MoveTo(finger + velocity * float(framesPerMove * driverFrame));
  Release();
}

// --- Two fingers

void Hand::Pinch(const Target& target, float fromGap, float toGap) {
  const Vec2 left = TouchPoint(target, {-fromGap / 2, 0});
  const Vec2 right = TouchPoint(target, {fromGap / 2, 0});
  const Vec2 outwards((toGap - fromGap) / 2, 0);
  Input::ReportPointerPressed(0, left);
  Input::ReportPointerPressed(1, right);
  Frame();
  for (int i = 1; i <= framesPerMove; ++i) {
    const Vec2 moved = outwards * (float(i) / framesPerMove);
    Input::ReportPointerMoved(0, left - moved);
    Input::ReportPointerMoved(1, right + moved);
    Frame();
  }
  Input::ReportPointerReleased(1, right + outwards);
  Input::ReportPointerReleased(0, left - outwards);
  Frame();
}

// --- The keyboard

// Input::ReportKeyPressed ignores keys that are pressed too early, so this waits.
static void WaitUntilKeysAccepted(Hand& hand) {
  while (Input::IgnoresKeys()) hand.Frame();
}

void Hand::PressKey(Key key) {
  WaitUntilKeysAccepted(*this);
  Input::ReportKeyPressed(key);
  Frame();
  Input::ReportKeyReleased(key);
  Frame();
}

// Each character is processed before the next one arrives, as in the app, but no time passes between them.
void Hand::Type(const std::string& characters) {
  WaitUntilKeysAccepted(*this);
  for (int i = 0; i < Chars::Length(characters); ++i) {
    if (i > 0) Step(0);
    Input::ReportCharactersTyped(Chars::Part(characters, i, 1));
  }
  Frame();
}
