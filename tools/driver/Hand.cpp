#include "driver/Hand.h"

#include "engine/input/Pointer.h"
#include "engine/objects/Stage.h"
#include "engine/web/WebRequest.h"

namespace {
constexpr double driverFrame = 1 / 60.0;

bool IsOrHolds(const SceneObject& outer, const Ref<SceneObject>& inner) { return inner && inner->IsBelow(outer); }
}  // namespace

void Hand::Wait(double seconds) {
  for (double left = seconds; left > driverFrame / 2; left -= driverFrame) {
    while (Web::Pending() > 0) {
      Web::Wait(0.1);
      RunFrame(0);
    }
    RunFrame(driverFrame);
  }
}

Ref<SceneObject> Hand::Find(const std::string& name) {
  size_t slash = name.find('/');
  Ref<SceneObject> found = Stage::Find(name.substr(0, slash));
  if (found && slash != name.npos) found = found->Find(name.substr(slash + 1));
  if (!found) Complain("there is no " + name);
  return found;
}

// The middle of the target, where the finger would go.
Vec2 Hand::TouchPoint(const std::string& name) {
  Ref<SceneObject> target = Find(name);
  if (!target) return {-1, -1};
  if (!target->IsActive()) Complain(name + " is hidden");
  Vec2 middle = target->ToCanvas().Point(target->LocalRect().Centre());
  Ref<SceneObject> hit = Input::HitAt(middle);
  if (!IsOrHolds(*target, hit))
    Complain(name + " is covered by " + (hit ? hit->Path() : "nothing: it catches no touch"));
  return middle;
}

void Hand::Tap(const std::string& name) { TapAt(TouchPoint(name)); }

void Hand::TapAt(Vec2 canvas) {
  finger = canvas;
  Input::PointerPressed(0, finger);
  Frame();
  Release();
}

void Hand::Press(const std::string& name) {
  finger = TouchPoint(name);
  Input::PointerPressed(0, finger);
  Frame();
}

void Hand::MoveTo(Vec2 canvas) {
  Vec2 start = finger;
  constexpr int steps = 6;
  for (int i = 1; i <= steps; ++i) {
    finger = Lerp(start, canvas, float(i) / steps);
    Input::PointerMoved(0, finger);
    Frame();
  }
}

void Hand::Release() {
  Input::PointerReleased(0, finger);
  Frame();
}

void Hand::Drag(const std::string& from, const std::string& to) {
  Ref<SceneObject> target = Find(to);
  if (target) Drag(from, target->ToCanvas().Point(target->LocalRect().Centre()));
}

void Hand::Drag(const std::string& from, Vec2 canvas) {
  Press(from);
  MoveTo(canvas);
  Release();
}

void Hand::PressKey(Key key) {
  Input::KeyPressed(key);
  Frame();
  Input::KeyReleased(key);
  Frame();
}

void Hand::Type(const std::string& characters) {
  Input::CharactersTyped(characters);
  Frame();
}
