// Runs the real app from its launch. It stores everything in a folder that the test provides, so a second WholeApp with
// the same folder acts as the next launch.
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
  ~WholeApp();  // closes the app, and fails the test for every logged error that wasn't expected

  // Replaces all other scenes with empty ones.
  void EmptyScenesExcept(const std::set<std::string>& names);
  // Replaces one layout file with another: "flow/EmptyView". Call it before the first frame.
  void Replace(const std::string& layout, const std::string& other);
  void Resize(int width, int height) { application->Resize(width, height); }
  void MoveToBackground();
  void MoveToForeground(const std::string& link = "");
  void ExpectError(const std::string& text);
  // These run the screen check, and can save a picture: see Pictures.h.
  void Picture(const std::string& name) { CheckScreen(*application, name); }
  void PictureInAllShapes(const std::string& name) { CheckScreenInAllShapes(*application, name); }

  std::function<void()> onFrame;  // called after each frame, to check for things that must never show, not even once
  std::vector<std::string> log;   // all log lines

 protected:
  void RunFrame(double seconds) override {
    application->RunFrame(seconds);
    if (onFrame) onFrame();
  }
  void ReportFailure(const std::string& what) override;

 private:
  // Collects the log's lines while the app exists.
  struct LogCollector {
    explicit LogCollector(WholeApp& app);
    ~LogCollector();  // also called if the app's constructor throws, or the next line would go to an app that's gone
  };

  std::unique_ptr<Application> application;
  std::vector<std::string> errors;
  LogCollector logCollector{*this};
};
