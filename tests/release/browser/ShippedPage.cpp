// The app as a web page: played by touch in Chromium, as from any host of plain files.
#include <gmock/gmock.h>

#include <algorithm>
#include <sstream>

#include "support/AppInBrowser.h"

namespace {

class ShippedPage : public testing::Test {
 protected:
  AppInBrowser app;

  void GetStarted(const std::string& product) {
    app.Open(product);
    app.TapUntil("mainMenuButton", {"getStartedButton", "signUp/baseView/form/nextButton"});
  }
};

class ShippedProducts : public ShippedPage, public testing::WithParamInterface<std::string> {};

}  // namespace

INSTANTIATE_TEST_SUITE_P(Products, ShippedProducts, testing::Values("maths", "english", "tables", "spell"),
                         [](const auto& row) { return row.param; });

TEST_P(ShippedProducts, OpenAndLetAGuestIn) {
  GetStarted(GetParam());
  app.browser.Picture("page-" + GetParam());
}

// It has boxes in place of a text field, and a tap on them has to bring up the device's keyboard.
TEST_F(ShippedPage, AGrownUpTypesTheNumbersOfTheGate) {
  GetStarted("english");
  for (const char* name : {"mainMenuButton", "settingsMenuButton", "workProgrammeButton"}) app.Tap(name);
  std::stringstream shown(app.TextOf("parentalGate/modal/messages/codeToEnterDisplay"));
  const std::vector<std::string> words = {"zero", "one", "two",   "three", "four",
                                          "five", "six", "seven", "eight", "nine"};
  std::string code;
  for (std::string word; std::getline(shown >> std::ws, word, ',');)
    code += std::to_string(std::ranges::find(words, word) - words.begin());
  app.Tap("parentalGate/modal/messages/boxes");
  app.browser.Send("Input.insertText", Json::Object({{"text", code}}));
  app.Tap("parentalGate/modal/buttons/primaryButton");
  EXPECT_EQ(app.TextOf("modeText"), "Finding the level");
}

// English asks by choice alone while it looks for a child's level.
TEST_F(ShippedPage, KeepsAFirstDayWhenTheBrowserIsKilled) {
  const std::string firstLesson = "NTWButton/button";
  const std::vector<std::string> onTheWay = {"walkthrough/tooltip/nextButton",
                                             "learnMenuButton",
                                             "targetOverviewPopup/modal/closeButton",
                                             "option1",
                                             "collectStars",
                                             "rating3",
                                             "exerciseView/card/buttons/primaryButton",
                                             "baselineButton/button",
                                             "assessmentButton/button"};
  GetStarted("english");
  app.TapUntil("openPicker", {"baselineIntroPopup/content/buttons/primaryButton", "assessmentButton/button"});
  app.Tap("openPicker");
  app.Tap("year7");
  EXPECT_EQ(app.TextOf("month3"), "Apr");  // from the languages' data, of which the page has a part
  for (const std::string name : {"month3", "calibrationDateOfBirthPopup/modal/buttons/primaryButton", "segment4",
                                 "calibrationConfidencePopup/modal/buttons/primaryButton"})
    app.Tap(name);
  app.TapUntil(firstLesson, onTheWay);
  app.browser.Picture("page-first-day");
  const size_t finished = app.Find("tick").Size();
  EXPECT_GT(finished, 0);

  app.browser.KillAndStart();
  app.Open("english");
  app.TapUntil(firstLesson, onTheWay);
  app.browser.Picture("page-opened-again");
  EXPECT_EQ(app.Find("tick").Size(), finished);
}
