// A headless Chromium for tests of web pages. Fields are found by their labels and buttons by their captions, as a
// person finds them, and every click is a real one.
//
//   Browser browser({.width = 390, .height = 844});
//   browser.Open(backend.Address() + "/login");
//   browser.Type("Your password", "Kites-42");
//   browser.Press("Sign in");                   // and waits for the page that follows
//   EXPECT_THAT(browser.Text(), HasSubstr("Sam"));
//
// What it waits for in vain, for two minutes, throws, and so ends the test.
#pragma once

#include <chrono>
#include <filesystem>
#include <string>

#include "engine/values/Json.h"
#include "support/TemporaryFolder.h"

class Browser {
 public:
  struct Look {
    int width = 1280, height = 800;  // of the page, in its own pixels
    double density = 1;
  };
  explicit Browser(Look look);
  Browser() : Browser(Look()) {}
  virtual ~Browser();

  // Ends it without a word, as a device does that runs dry, and starts it again with what was stored.
  void KillAndStart();

  void Resize(Look look);
  void Open(const std::string& address);  // and waits until it is loaded
  std::string Address();

  // A link or a button, by what it says, that leads to another page.
  void Press(const std::string& caption);
  void Type(const std::string& label, const std::string& text);  // in place of what stands there
  std::string Text(const std::string& selector = "body");        // as it is seen

  // The value of an expression, or of what it promises.
  Json Evaluate(const std::string& script);
  void WaitUntil(const std::string& condition);
  // A real click at a place of the page; a key by its name, "Tab".
  void ClickAt(double x, double y);
  void TouchAt(double x, double y);           // with a finger
  void Swipe(double x, double y, double by);  // up, if it is negative
  void PressKey(const std::string& key);

  // A PNG of the page, all of it or what fits into the window. With PICTURES=FOLDER in the environment, Picture keeps
  // one there.
  std::string TakePicture(bool whole = true);
  void Picture(const std::string& name);

  // Any command of the remote debugging protocol, for what is missing here: Send("Network.enable"). Gives its result.
  virtual Json Send(const std::string& method, const Json& parameters = Json::Object());

 protected:
  static constexpr std::chrono::minutes longestWait{2};  // other programs may keep this machine busy
  struct AnotherProgram {};
  explicit Browser(AnotherProgram) {}  // is started by the derived class

  TemporaryFolder profile;
  int process = 0;

 private:
  void Start();
  Json Receive(int id);
  void WaitForNewPage();

  Look look;
  int toBrowser = -1, fromBrowser = -1, lastId = 0;
  std::string session, received;
};
