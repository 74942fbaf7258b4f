// Simulates a finger and a keyboard. Taps, drags and keys go through the real hit test, and time only moves when told
// to. Tests and the screenshot tool use it.
//
//   app.Tap("Row3/CapsLock");
//   app.Drag(tile, "slot2");
//   app.Stroke({"dot1", "dot2", Vec2(900, 400)});
//   app.Tap({*numberLine, {120, 0}});
//   app.Settle();
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/input/Keys.h"
#include "engine/objects/SceneObject.h"
#include "engine/scenes/Application.h"

class Hand {
 public:
  // Where a finger goes: to the middle of an object, to a point inside it, or to a point on the canvas.
  struct Target {
    Target(const char* name) : name(name) {}  // a name or a path
    Target(std::string name) : name(std::move(name)) {}
    Target(char key) : name(1, key) {}
    Target(const SceneObject& object) : object(const_cast<SceneObject*>(&object)) {}
    Target(const Ref<SceneObject>& object) : object(object) {}
    template <std::derived_from<Component> T>
    Target(const Ref<T>& component) : object(component ? component->object : Ref<SceneObject>()) {}
    Target(const SceneObject& object, Vec2 local) : object(const_cast<SceneObject*>(&object)), local(local) {}
    Target(Vec2 canvas) : canvas(canvas) {}
    Target(float x, float y) : canvas(Vec2(x, y)) {}

    std::string name;
    Ref<SceneObject> object;
    std::optional<Vec2> local, canvas;
  };

  virtual ~Hand() = default;

  void Wait(double seconds);  // runs frames of 1/60 s; the app's time stops while a web request is pending
  // For long tests: makes Wait run frames of up to 0.1 s from now on, as on a slow device.
  void UseLongFrames() { sixtiethsPerFrame = 6; }
  void Frame() { Wait(1 / 60.0); }
  // Runs frames of 0.1 s, at least one, until no scene is loading and only endless tweens are running. Complains after
  // 10 s.
  void Settle();

  // If a finger goes down on an object that's missing, hidden, outside the window or covered, these complain. For an
  // object, they first wait until the app accepts presses there. A point on the canvas is tapped straight away.
  void Tap(const Target& target);
  void TapAt(Vec2 canvas) { Tap(canvas); }
  void Press(const Target& target);   // puts the finger down and holds it
  void MoveTo(const Target& target);  // moves the held finger, in six frames
  void Release();
  void Drag(const Target& from, const Target& to);
  void Stroke(const std::vector<Target>& points);   // in small steps, as in drawing
  void Throw(const Target& target, Vec2 velocity);  // lets go after 0.1 s, at this speed in canvas units per second
  // Puts two fingers to the left and right of the target, and changes the distance between them.
  void Pinch(const Target& target, float fromGap, float toGap);

  void PressKey(Key key);
  void Type(const std::string& characters);

  Ref<SceneObject> Find(const std::string& name);
  template <class T>
  Ref<T> Get(const std::string& name) {
    Ref<SceneObject> object = Find(name);
    return object ? object->Get<T>() : Ref<T>();
  }

 protected:
  virtual void RunFrame(double seconds) = 0;
  virtual void ReportFailure(const std::string& what) = 0;

 private:
  Vec2 finger;
  int sixtiethsPerFrame = 1;

  void Step(double seconds);
  Ref<SceneObject> ObjectOf(const Target& target);
  void WaitUntilPressesAccepted(const Target& target);
  Vec2 TargetPosition(const Target& target);
  Vec2 TouchPoint(const Target& target, Vec2 offset = {});
  void MoveFinger(Vec2 to, int frames);
};
