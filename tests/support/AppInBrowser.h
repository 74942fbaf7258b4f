// Runs the app as a web page: build/site in Chromium, served by a plain file host, with the child as a guest. Tests tap
// things by their names in the layout files, as in tests of the app itself. Time is real.
//
//   AppInBrowser app;
//   app.Open("english");
//   app.Tap("getStartedButton");
//   app.TapUntil("collectStars", {"option1", "notice/closeButton"});
//   app.browser.KillAndRestart();
//
// If a wait takes longer than two minutes, it throws, which ends the test.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "support/SiteHost.h"
#include "support/browser/Browser.h"

class AppInBrowser {
 public:
  explicit AppInBrowser(Browser::Look look = {.width = 1280, .height = 727})
      : AppInBrowser(std::make_unique<Browser>(look)) {}
  explicit AppInBrowser(std::unique_ptr<Browser> chosen) : owned(std::move(chosen)) {}

  // Opens this product's page and waits until the app shows something. `words` are program options:
  // "?--dev&--scene&Games"
  void Open(const std::string& product, const std::string& words = "");

  // Returns all visible objects with this name or path: [{x, y, takesPress, text}], in the page's units. If the app is
  // in a dialog of the page, searches there.
  Json Find(const std::string& name);
  bool IsShown(const std::string& name) { return Find(name).Size() > 0; }
  bool CanPress(const std::string& name);
  std::string TextOf(const std::string& name);  // waits for the first object with this name
  // `what` completes the error message.
  void WaitUntil(const std::function<bool()>& condition, const std::string& what);

  // Taps the object as soon as it can be pressed and has stopped moving.
  void Tap(const std::string& name);
  // Taps the first of `names` that can be pressed, again and again, until `goal` can be pressed. Before each tap, `act`
  // may do something itself. If it returns true, that tap is skipped.
  void TapUntil(
      const std::string& goal, const std::vector<std::string>& names,
      const std::function<bool()>& act = [] { return false; });

  SiteHost host;  // call SwitchOff() to test without a network
  const std::string address = host.address;

 private:
  std::unique_ptr<Browser> owned;

 public:
  Browser& browser = *owned;
  bool hasTouch = true;  // false for a computer with a mouse; set it before you open the page

 private:
  bool TapIfPossible(const std::string& name);
  [[noreturn]] void GiveUp(const std::string& why);
};
