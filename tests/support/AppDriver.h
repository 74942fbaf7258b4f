// Drives the app as a child would. See Hand.h for taps, drags and keys.
//
//   AppDriver app("ui/OkPopup");      // a template, or nothing to begin with an empty stage
//   app.Tap("okButton");
//   app.Wait(0.5);
#pragma once

#include "driver/Hand.h"
#include "support/Pictures.h"

class AppDriver : public Hand {
 public:
  explicit AppDriver(const std::string& layout = "", Window::Kind window = TestWindowKind());
  // Fails the test for every logged error that wasn't expected.
  ~AppDriver();

  Ref<SceneObject> Root() const { return root; }
  // Call it after the error: takes one logged error with this text off the list of failures, or fails if there's none.
  void ExpectError(const std::string& text);
  // Takes all errors so far with this text off the list, if there are any.
  void IgnorePastErrors(const std::string& text);
  // These run the screen check, and can save a picture: see Pictures.h.
  void Picture(const std::string& name) { CheckScreen(*application, name); }
  void PictureInAllShapes(const std::string& name) { CheckScreenInAllShapes(*application, name); }
  Application& App() { return *application; }

 protected:
  void RunFrame(double seconds) override { application->RunFrame(seconds); }
  void ReportFailure(const std::string& what) override;

 private:
  std::unique_ptr<Application> application;
  Ref<SceneObject> root;
};
