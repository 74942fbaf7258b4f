// A headless Chromium for tests of web pages. It finds fields by their labels and buttons by their captions, as people
// do, and sends real clicks.
//
//   Browser browser({.width = 390, .height = 844});
//   browser.Open(backend.Address() + "/login");
//   browser.Type("Your password", "Kites-42");
//   browser.Press("Sign in");                   // and waits for the page that follows
//   EXPECT_THAT(browser.Text(), HasSubstr("Sam"));
//
// If a wait takes longer than two minutes, it throws, which ends the test.
#pragma once

#include <chrono>
#include <filesystem>
#include <optional>
#include <string>

#include "engine/values/Json.h"
#include "support/TemporaryFolder.h"

class Browser {
 public:
  struct Look {
    int width = 1280, height = 800;  // size of the page in CSS pixels
    double density = 1;
  };
  explicit Browser(Look look);
  Browser() : Browser(Look()) {}
  virtual ~Browser();

  // Kills the browser without warning, as when a device's battery runs out, and starts it again with the same profile.
  void KillAndRestart();

  void Resize(Look look);
  void Open(const std::string& address);  // waits until the page has loaded
  std::string Address();

  // Clicks a link or button with this caption, and waits for the page that it opens.
  void Press(const std::string& caption);
  void Type(const std::string& label, const std::string& text);  // replaces the field's text
  std::string Text(const std::string& selector = "body");        // the text as displayed

  // Returns the value of an expression. If it's a promise, waits for its result.
  Json Evaluate(const std::string& script);
  void WaitUntil(const std::string& condition);
  // These send real input events. Keys have names such as "Tab".
  void ClickAt(double x, double y);
  void TouchAt(double x, double y);           // a tap with a finger
  void Swipe(double x, double y, double by);  // a negative `by` swipes up
  void PressKey(const std::string& key);

  // Returns a PNG of the whole page, or of the part that fits into the window. Picture saves one if the environment
  // variable PICTURES names a folder.
  std::string TakeScreenshot(bool whole = true);
  void Picture(const std::string& name);

  // Sends any command of the remote debugging protocol, such as Send("Network.enable"), and returns its result.
  virtual Json Send(const std::string& method, const Json& parameters = Json::Object());

 protected:
  static constexpr std::chrono::minutes timeout{2};  // long, because other programs may keep this machine busy
  struct AnotherProgram {};
  explicit Browser(AnotherProgram) {}  // for derived classes that start another browser

  TemporaryFolder profile;
  int process = 0;

 private:
  void Start();
  void StartProcess();
  Json Receive(int id);
  std::optional<Json> TakeReceivedMessage();
  void WaitForData(std::chrono::steady_clock::time_point deadline);
  void WaitForNewPage();

  Look look;
  int inputPipe = -1, outputPipe = -1, lastId = 0;
  std::string session, received;
};
