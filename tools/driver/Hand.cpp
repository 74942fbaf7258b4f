#include "driver/Hand.h"

#include "driver/QuickFinger.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/input/Pause.h"
#include "engine/input/Pointer.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/Scenes.h"
#include "engine/tweens/EndingTweens.h"
#include "engine/values/Chars.h"
#include "engine/web/WebRequest.h"

namespace {
constexpr double driverFrame = 1 / 60.0;
constexpr int framesOfAMove = 6;
constexpr Vec2 nowhere = {-1, -1};

Vec2 PlaceIn(const SceneObject& object, std::optional<Vec2> local) {
  return object.ToCanvas().Point(local.value_or(object.LocalRect().Centre()));
}

// Set by QuickFinger.
std::optional<double> pauseBetweenTaps;
double sinceLift = 0;
}  // namespace

QuickFinger::QuickFinger(double pause) { pauseBetweenTaps = pause; }
QuickFinger::~QuickFinger() { pauseBetweenTaps.reset(); }

// --- Time

void Hand::Step(double seconds) {
  while (Web::Pending() > 0) {
    Web::Wait(0.1);
    RunFrame(0);
  }
  RunFrame(seconds);
  sinceLift += seconds;
}

void Hand::Wait(double seconds) {
  for (double left = seconds; left > driverFrame / 2; left -= sixtiethsAFrame * driverFrame)
    Step(std::min<long>(sixtiethsAFrame, std::lround(left / driverFrame)) * driverFrame);
}

void Hand::Settle() {
  for (int frames = 0; frames < 100; ++frames) {
    Step(0.1);
    if (!Scenes::IsLoading() && !Tweens::AnyWillEnd() && !Input::IgnoresKeys()) return;
  }
  Complain("the screen is still moving after 10 s");
}

// --- Finding targets

static Ref<SceneObject> Lookup(const std::string& name) {
  size_t slash = name.find('/');
  Ref<SceneObject> found = Stage::Find(name.substr(0, slash));
  return found && slash != name.npos ? found->Find(name.substr(slash + 1)) : found;
}

Ref<SceneObject> Hand::Find(const std::string& name) {
  Ref<SceneObject> found = Lookup(name);
  if (!found) Complain("there is no " + name);
  return found;
}

Ref<SceneObject> Hand::ObjectOf(const Target& target) {
  if (!target.name.empty()) return Find(target.name);
  if (!target.object) Complain("the finger's target is missing or destroyed");
  return target.object;
}

Vec2 Hand::PlaceOf(const Target& target) {
  if (target.canvas) return *target.canvas;
  Ref<SceneObject> object = ObjectOf(target);
  return object ? PlaceIn(*object, target.local) : nowhere;
}

Vec2 Hand::TouchPoint(const Target& target, Vec2 offset) {
  if (target.canvas) return *target.canvas + offset;
  Ref<SceneObject> object = ObjectOf(target);
  if (!object) return nowhere;
  const std::string name = target.name.empty() ? object->Path() : target.name;
  const Vec2 place = PlaceIn(*object, target.local) + offset;
  Ref<SceneObject> hit = Input::HitAt(place);
  if (!object->IsActive()) Complain(name + " is hidden");
  else if (!Rect(0, 0, Stage::Size().x, Stage::Size().y).Contains(place)) Complain(name + " is outside the window");
  else if (!hit || !hit->IsBelow(*object))
    Complain(name + (hit ? " is covered by " + hit->Path() : " can't be touched"));
  return place;
}

// --- One finger

// Doesn't wait if the target is in a dialog that's closing, because its buttons won't take presses any more.
void Hand::WaitUntilPressesCount(const Target& target) {
  if (pauseBetweenTaps) {
    while (sinceLift < *pauseBetweenTaps + driverFrame / 2) Frame();
    return;
  }
  const Ref<SceneObject> object = target.name.empty() ? target.object : Lookup(target.name);
  for (const SceneObject* above = object.Get(); above; above = above->Parent())
    if (Ref<Group> group = above->Get<Group>(); group && !group->takesPresses) return;
  while (object && Input::IgnoresPressAt(PlaceIn(*object, target.local))) Frame();
}

void Hand::Press(const Target& target) {
  WaitUntilPressesCount(target);
  finger = TouchPoint(target);
  Input::PointerPressed(0, finger);
  Frame();
}

void Hand::Slide(Vec2 to, int frames) {
  Vec2 start = finger;
  for (int i = 1; i <= frames; ++i) {
    finger = Lerp(start, to, float(i) / float(frames));
    Input::PointerMoved(0, finger);
    Frame();
  }
}

void Hand::MoveTo(const Target& target) { Slide(PlaceOf(target), framesOfAMove); }

void Hand::Release() {
  Input::PointerReleased(0, finger);
  Frame();
  sinceLift = 0;
}

void Hand::Tap(const Target& target) {
  Press(target);
  Release();
}

void Hand::Drag(const Target& from, const Target& to) {
  const Vec2 goal = PlaceOf(to);
  Press(from);
  MoveTo(goal);
  Release();
}

void Hand::Stroke(const std::vector<Target>& way) {
  constexpr float longestStep = 20;
  if (way.empty()) return Complain("a stroke needs a place to begin");
  Press(way.front());
  for (size_t i = 1; i < way.size(); ++i) {
    const Vec2 next = PlaceOf(way[i]);
    Slide(next, int(std::ceil(Distance(finger, next) / longestStep)));
  }
  Release();
}

void Hand::Throw(const Target& target, Vec2 velocity) {
  Press(target);
  MoveTo(finger + velocity * float(framesOfAMove * driverFrame));
  Release();
}

// --- Two fingers

void Hand::Pinch(const Target& target, float fromGap, float toGap) {
  const Vec2 left = TouchPoint(target, {-fromGap / 2, 0}), right = TouchPoint(target, {fromGap / 2, 0});
  const Vec2 outwards((toGap - fromGap) / 2, 0);
  Input::PointerPressed(0, left);
  Input::PointerPressed(1, right);
  Frame();
  for (int i = 1; i <= framesOfAMove; ++i) {
    const Vec2 moved = outwards * (float(i) / framesOfAMove);
    Input::PointerMoved(0, left - moved);
    Input::PointerMoved(1, right + moved);
    Frame();
  }
  Input::PointerReleased(1, right + outwards);
  Input::PointerReleased(0, left - outwards);
  Frame();
}

// --- The keyboard

// Input::KeyPressed ignores keys that are pressed too early, so this waits.
static void WaitUntilKeysCount(Hand& hand) {
  while (Input::IgnoresKeys()) hand.Frame();
}

void Hand::PressKey(Key key) {
  WaitUntilKeysCount(*this);
  Input::KeyPressed(key);
  Frame();
  Input::KeyReleased(key);
  Frame();
}

// Each character is processed before the next one arrives, as in the app, but no time passes between them.
void Hand::Type(const std::string& characters) {
  WaitUntilKeysCount(*this);
  for (int i = 0; i < Chars::Length(characters); ++i) {
    if (i > 0) Step(0);
    Input::CharactersTyped(Chars::Part(characters, i, 1));
  }
  Frame();
}
