// Drives the app as a child does, see Hand.h for taps, drags and keys.
//
//   AppDriver app("ui/OkPopup");      // a template, or nothing to begin with an empty stage
//   app.Tap("okButton");
//   app.Wait(0.5);
#pragma once

#include "driver/Hand.h"
#include "support/Pictures.h"

class AppDriver : public Hand {
 public:
  explicit AppDriver(const std::string& layout = "", Window::Kind window = WindowOfTests());
  // Fails the test for every error in the log that it did not expect.
  ~AppDriver();

  Ref<SceneObject> Root() const { return root; }
  // The next error that contains this text is no failure.
  void ExpectError(const std::string& text);
  // Those that have come so far with this text are no failure, if there are any.
  void AllowErrors(const std::string& text);
  // Checks the screen, see Pictures.h.
  void Picture(const std::string& name) { KeepPicture(*application, name); }
  void PictureInAllShapes(const std::string& name) { KeepPictureInAllShapes(*application, name); }
  Application& App() { return *application; }

 protected:
  void RunFrame(double seconds) override { application->RunFrame(seconds); }
  void Complain(const std::string& what) override;

 private:
  std::unique_ptr<Application> application;
  Ref<SceneObject> root;
};
