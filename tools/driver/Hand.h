// The finger and the keyboard of somebody who is not there: taps, drags and keys go through the real hit
// test, and time moves only when told to. Tests and the screenshot tool use it.
#pragma once

#include <string>

#include "engine/input/Keys.h"
#include "engine/objects/SceneObject.h"
#include "engine/scenes/Application.h"

class Hand {
 public:
  virtual ~Hand() = default;

  void Wait(double seconds);  // in frames of a sixtieth; stands still while a web request is under way
  void Frame() { Wait(1 / 60.0); }

  // By name or path, "Row3/CapsLock". A missing, hidden or covered target is complained about.
  void Tap(const std::string& name);
  void TapAt(Vec2 canvas);
  void Press(const std::string& name);  // and hold
  void MoveTo(Vec2 canvas);             // the held finger, in steps of a frame
  void Release();
  void Drag(const std::string& from, const std::string& to);
  void Drag(const std::string& from, Vec2 canvas);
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
  Vec2 TouchPoint(const std::string& name);
};
