// A child or a visitor on the site in build/site.
#pragma once

#include <gmock/gmock.h>

#include "support/AppInBrowser.h"

class ShippedPage : public testing::Test {
 protected:
  ShippedPage() = default;
  explicit ShippedPage(std::unique_ptr<Browser> browser) : app(std::move(browser)) {}

  AppInBrowser app;

  void GetStarted(const std::string& product) {
    app.Open(product);
    app.TapUntil("mainMenuButton", {"getStartedButton", "signUp/baseView/form/nextButton"});
  }

  // Types as fast as a finger can.
  void AnswerOnKeypad(const std::string& digits) {
    const std::string number = app.TextOf("questionNumber");
    for (const char digit : digits)
      app.Tap("Digits" + std::to_string(digit == '0' ? 4 : (digit - '0' + 2) / 3) + "/" + digit);
    app.Tap("doneButton");
    WaitForNextQuestion(number);
  }
  void WaitForNextQuestion(const std::string& number) {
    app.WaitUntil(
        [&] {
          const Json shown = app.Find("questionNumber");  // there's none after the last question
          return shown.Size() == 0 || shown[size_t(0)].Get("text", "") != number;
        },
        number + " stays");
  }
};
