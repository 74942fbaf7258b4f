// The app as a web page: build/site in Chromium, from a host of plain files, where a child is a guest. A finger plays
// it, and finds things by their names in the layout files, as in tests of the app itself. Time is real.
//
//   AppInBrowser app;
//   app.Open("english");
//   app.Tap("getStartedButton");
//   app.TapUntil("collectStars", {"option1", "notice/closeButton"});
//   app.browser.KillAndStart();
//
// What it waits for in vain, for two minutes, throws, and so ends the test.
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

  // The page of this product, until something of the app is shown. The words are the program's: "?--dev&--scene&Games"
  void Open(const std::string& product, const std::string& words = "");

  // All that are shown under this name or path: [{x, y, takesPress, text}], in the page's units. Where the page shows
  // the app in a dialog, it is that one.
  Json Find(const std::string& name);
  bool IsShown(const std::string& name) { return Find(name).Size() > 0; }
  bool CanPress(const std::string& name);
  std::string TextOf(const std::string& name);  // of the first one, once it is shown
  // `what` completes the complaint.
  void WaitUntil(const std::function<bool()>& isSo, const std::string& what);

  // As soon as it can be pressed and stands still.
  void Tap(const std::string& name);
  // Whichever of these can be pressed, the first of them first, again and again until `goal` can be pressed. Before
  // that, `act` may do something itself, and says whether it did.
  void TapUntil(
      const std::string& goal, const std::vector<std::string>& names,
      const std::function<bool()>& act = [] { return false; });

  SiteHost host;  // SwitchOff(): without a network
  const std::string address = host.address;

 private:
  std::unique_ptr<Browser> owned;

 public:
  Browser& browser = *owned;
  bool hasTouch = true;  // else it is a computer with a mouse; set it before the page is opened

 private:
  bool TapIfPossible(const std::string& name);
  [[noreturn]] void GiveUp(const std::string& why);
};
