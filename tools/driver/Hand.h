// The finger and the keyboard of somebody who is not there: taps, drags and keys go through the real hit
// test, and time moves only when told to. Tests and the screenshot tool use it.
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
  // Where a finger goes: to the middle of an object, to a place in it, or to a point of the canvas.
  struct Target {
    Target(const char* name) : name(name) {}  // or a path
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

  void Wait(double seconds);  // in frames of a sixtieth; stands still while a web request is under way
  // For long tests: from now on Wait takes frames of up to a tenth, as a slow device would.
  void TakeLongFrames() { sixtiethsAFrame = 6; }
  void Frame() { Wait(1 / 60.0); }
  // In frames of 0.1 s, at least one, until no scene loads and no tween runs that will end. Complains after 10 s.
  void Settle();

  // Where a finger goes down on an object that is missing, hidden, outside the window or covered, they complain.
  // For an object they wait until a dialog has opened or closed; a point is tapped at once.
  void Tap(const Target& target);
  void TapAt(Vec2 canvas) { Tap(canvas); }
  void Press(const Target& target);   // and hold
  void MoveTo(const Target& target);  // the held finger, in six frames
  void Release();
  void Drag(const Target& from, const Target& to);
  void Stroke(const std::vector<Target>& way);      // in small steps, as one draws
  void Throw(const Target& target, Vec2 velocity);  // lets go after 0.1 s at so many canvas units a second
  // Two fingers, left and right of the target, from one distance between them to another.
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
  virtual void Complain(const std::string& what) = 0;

 private:
  Vec2 finger;
  int sixtiethsAFrame = 1;

  void Step(double seconds);
  Ref<SceneObject> ObjectOf(const Target& target);
  void WaitUntilPressesCount(const Target& target);
  Vec2 PlaceOf(const Target& target);
  Vec2 TouchPoint(const Target& target, Vec2 offset = {});
  void Slide(Vec2 to, int frames);
};
