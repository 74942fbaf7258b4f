// Drives the app as a child does: taps, drags and keys go through the real hit test, and time moves only
// when the test says so.
//
//   AppDriver app("ui/OkPopup");      // a template, or nothing to begin with an empty stage
//   app.Tap("okButton");
//   app.Wait(0.5);
#pragma once

#include <string>

#include "engine/input/Keys.h"
#include "engine/objects/SceneObject.h"
#include "engine/scenes/Application.h"

class AppDriver {
 public:
  explicit AppDriver(const std::string& layout = "", Window::Kind window = Window::Kind::NoDrawing);
  // Fails the test for every error in the log that it did not expect.
  ~AppDriver();

  void Wait(double seconds);  // in frames of a sixtieth; stands still while a web request is under way
  void Frame() { Wait(1 / 60.0); }

  // By name or path, "Row3/CapsLock". A missing, hidden or covered target fails the test and says what covers it.
  void Tap(const std::string& name);
  void TapAt(Vec2 canvas);
  void Press(const std::string& name);  // and hold
  void MoveTo(Vec2 canvas);             // the held finger, in steps of a frame
  void Release();
  void Drag(const std::string& from, const std::string& to);
  void Drag(const std::string& from, Vec2 canvas);
  void PressKey(Key key);
  void Type(const std::string& characters);

  Ref<SceneObject> Find(const std::string& name);  // fails the test when there is none
  template <class T>
  Ref<T> Get(const std::string& name) {
    Ref<SceneObject> object = Find(name);
    return object ? object->Get<T>() : Ref<T>();
  }
  Ref<SceneObject> Root() const { return root; }

  // The next error that contains this text is no failure.
  void ExpectError(const std::string& text);
  void SavePicture(const std::string& path);  // needs Window::Kind::Offscreen
  Application& App() { return *application; }

 private:
  std::unique_ptr<Application> application;
  Ref<SceneObject> root;
  Vec2 finger;

  Vec2 TouchPoint(const std::string& name);
};
