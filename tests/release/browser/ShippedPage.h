// A child or a visitor on the site in build/site.
#pragma once

#include <gmock/gmock.h>

#include <algorithm>
#include <sstream>

#include "support/AppInBrowser.h"

class ShippedPage : public testing::Test {
 protected:
  ShippedPage() = default;
  explicit ShippedPage(std::unique_ptr<Browser> browser) : app(std::move(browser)) {}

  AppInBrowser app;

  // Runs a script at the start of each page that is opened from now on.
  void RunInNewPages(const std::string& script) {
    app.browser.Send("Page.enable");
    app.browser.Send("Page.addScriptToEvaluateOnNewDocument", Json::Object({{"source", script}}));
  }

  void GetStarted(const std::string& product) {
    app.Open(product);
    app.TapUntil("mainMenuButton", {"getStartedButton", "signUp/baseView/form/nextButton"});
  }

  // Types as fast as a finger can.
  void AnswerOnKeypad(const std::string& digits) {
    const std::string questionNumber = app.TextOf("questionNumber");
    for (const char digit : digits) {
      const int row = digit == '0' ? 4 : (digit - '0' + 2) / 3;  // 1 to 3 are in the first row
      app.Tap("Digits" + std::to_string(row) + "/" + digit);
    }
    app.Tap("doneButton");
    WaitForQuestionAfter(questionNumber);
  }
  void WaitForQuestionAfter(const std::string& questionNumber) {
    auto hasChanged = [&] {
      const Json numbers = app.Find("questionNumber");  // there's none after the last question
      return numbers.Size() == 0 || numbers[size_t(0)].Get("text", "") != questionNumber;
    };
    app.WaitUntil(hasChanged, questionNumber + " stays");
  }

  // Returns the digits that the parental gate shows as words: "four, zero, nine, one"
  std::string CodeOfGate() {
    const std::vector<std::string> numbers = {"zero", "one", "two",   "three", "four",
                                              "five", "six", "seven", "eight", "nine"};
    std::stringstream words(app.TextOf("parentalGate/modal/messages/codeToEnterDisplay"));
    std::string code;
    for (std::string word; std::getline(words >> std::ws, word, ',');)
      code += std::to_string(std::ranges::find(numbers, word) - numbers.begin());
    return code;
  }

  // --- The app's files. The page stores them in a database, from which they come back at the next start.
  void WriteFile(const std::string& name, const std::string& content = "words") {
    app.browser.Evaluate("Module.FS.writeFile('/home/kept/" + name + "', '" + content + "')");
  }
  void WaitUntilStored() { app.browser.WaitUntil("!Kept.changed.size"); }
  Json HasFile(const std::string& name) {
    return app.browser.Evaluate("Module.FS.analyzePath('/home/kept/" + name + "').exists");
  }
};
