// The real app, from the tap on its icon. Everything that it stores stands in a folder of the test's own, so that a
// second one on the same folder is the next start of the app.
//
//   WholeApp app({.dataFolder = folder.path});
//   app.Wait(5);
//   EXPECT_EQ(Scenes::Active(), "Login");
#pragma once

#include <set>
#include <string>
#include <vector>

#include "app/App.h"
#include "driver/Hand.h"
#include "support/Pictures.h"

class WholeApp : public Hand {
 public:
  explicit WholeApp(AppOptions options);
  ~WholeApp();  // closes it, and fails the test for every error in the log that it did not expect

  // All other scenes are empty from now on.
  void KeepScenes(const std::set<std::string>& names);
  // Both as layout files, "flow/EmptyView". Before the first frame.
  void Replace(const std::string& layout, const std::string& other);
  void Resize(int width, int height) { application->Resize(width, height); }
  void PutAway();
  void BringBack(const std::string& link = "");
  void ExpectError(const std::string& text);
  // Checks the screen, see Pictures.h.
  void Picture(const std::string& name) { KeepPicture(*application, name); }
  void PictureInAllShapes(const std::string& name) { KeepPictureInAllShapes(*application, name); }

  std::function<void()> eachFrame;  // for what must not be seen even once
  std::vector<std::string> log;     // all lines

 protected:
  void RunFrame(double seconds) override {
    application->RunFrame(seconds);
    if (eachFrame) eachFrame();
  }
  void Complain(const std::string& what) override;

 private:
  std::unique_ptr<Application> application;
  std::vector<std::string> errors;
};
