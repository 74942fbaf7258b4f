// A guest's first day in each product, and its return without a network after the browser was killed.
#include <sstream>

#include "ShippedPage.h"

namespace {

class ShippedFirstDay : public ShippedPage, public testing::WithParamInterface<std::string> {
 protected:
  // What comes first is tapped first: what leads on, then what has to be chosen before.
  const std::vector<std::string> onTheWay = {"walkthrough/tooltip/nextButton",
                                             "learnMenuButton",
                                             "targetOverviewPopup/modal/closeButton",
                                             "baselineIntroPopup/content/buttons/primaryButton",
                                             "calibrationDateOfBirthPopup/modal/buttons/primaryButton",
                                             "month3",
                                             "year7",
                                             "openPicker",
                                             "calibrationConfidencePopup/modal/buttons/primaryButton",
                                             "segment4",
                                             "option1",
                                             "choiceModal/modal/buttons/primaryButton",
                                             "skipButton",
                                             "collectStars",
                                             "rating3",
                                             "tablesSelection/2",
                                             "exerciseView/card/buttons/primaryButton",
                                             "baselineButton/button",
                                             "assessmentButton/button"};

  // "2 × 5 =", on the keypad.
  bool WorkOut() {
    if (!app.CanPress("numberpad/Digits1/1")) return false;
    std::stringstream question(app.TextOf("questionLabel"));
    int first = 0, second = 0;
    std::string sign;
    if (!(question >> first >> sign >> second) || sign != "×") return false;
    AnswerOnKeypad(std::to_string(first * second));
    return true;
  }
  // A placement has a button for it.
  bool SaveForLater() {
    if (!app.CanPress("helpButton") || (!app.IsShown("QSSliding") && !app.IsShown("QSOrdering"))) return false;
    const std::string number = app.TextOf("questionNumber");
    for (const char* name :
         {"helpButton", "Sidebar/Options/TrickyQuestions", "choiceModal/modal/buttons/primaryButton"})
      app.Tap(name);
    WaitForNextQuestion(number);
    return true;
  }

  // Where the child goes on after its first exercises. In times tables, that is where it has begun.
  void ReachPath() {
    const bool isTables = GetParam() == "tables";
    const std::string next = isTables                ? "learnButton/button"
                             : GetParam() == "spell" ? "wordsButton/button"
                                                     : "NTWButton/button";
    app.TapUntil(next, onTheWay);
    if (!isTables || app.IsShown("tick")) return;
    app.Tap(next);
    app.TapUntil("table2/options/Tricky", onTheWay);
    app.Tap("table2/options/Tricky");
    app.TapUntil("turning/confirmButton", {"turning/nextButton"});
    app.Tap("turning/confirmButton");
    app.TapUntil(next, onTheWay, [this] { return WorkOut() || SaveForLater(); });
  }
};

}  // namespace

INSTANTIATE_TEST_SUITE_P(Products, ShippedFirstDay, testing::Values("maths", "english", "tables", "spell"),
                         [](const auto& row) { return row.param; });

TEST_P(ShippedFirstDay, IsThereAgainWithoutANetwork) {
  app.browser.Send("Page.enable");
  app.browser.Send("Page.addScriptToEvaluateOnNewDocument", Json::Object({{"source", R"(
      window.asked = 0;
      navigator.storage.persisted = async () => false;
      navigator.storage.persist = async () => !++asked;)"}}));
  GetStarted(GetParam());
  app.browser.Picture("page-" + GetParam());
  EXPECT_EQ(app.browser.Evaluate("asked").As(-1), 0);  // some browsers cover the app with their question
  ReachPath();
  EXPECT_EQ(app.browser.Evaluate("asked").As(-1), 1);
  // Nobody is asked whom this site doesn't have.
  EXPECT_THAT(app.browser.Evaluate("performance.getEntriesByType('resource').map(file => file.name)").Write(),
              testing::Not(testing::HasSubstr(":9/")));
  app.browser.Picture("page-first-day-" + GetParam());
  const size_t finished = app.Find("tick").Size();
  EXPECT_GT(finished, 0);
  EXPECT_THAT(app.browser.Evaluate("warnings.join()").As<std::string>(),
              testing::Not(testing::HasSubstr("stands still")));

  app.browser.WaitUntil("navigator.serviceWorker.ready");  // it has kept all files
  app.host.SwitchOff();
  app.browser.KillAndStart();
  app.Open(GetParam());
  ReachPath();
  app.browser.Picture("page-opened-again-" + GetParam());
  EXPECT_EQ(app.Find("tick").Size(), finished);
}
