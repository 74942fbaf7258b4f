// Takes a guest through their first exercises.
#pragma once

#include <sstream>

#include "ShippedPage.h"

class FirstDay : public ShippedPage {
 protected:
  using ShippedPage::ShippedPage;

  // The buttons to tap on the way to the path, in order of priority: first those that lead on, then those that choose
  // something.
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

  // Answers a question such as "2 × 5 =" on the keypad.
  bool WorkOut() {
    if (!app.CanPress("numberpad/Digits1/1")) return false;
    std::stringstream question(app.TextOf("questionLabel"));
    int first = 0, second = 0;
    std::string sign;
    if (!(question >> first >> sign >> second) || sign != "×") return false;
    AnswerOnKeypad(std::to_string(first * second));
    return true;
  }
  // Skips sliding and ordering questions by saving them as tricky. In the placement test, `onTheWay` taps the Skip
  // button instead.
  bool SaveForLater() {
    if (!app.CanPress("helpButton") || (!app.IsShown("QSSliding") && !app.IsShown("QSOrdering"))) return false;
    const std::string number = app.TextOf("questionNumber");
    for (const char* name :
         {"helpButton", "Sidebar/Options/TrickyQuestions", "choiceModal/modal/buttons/primaryButton"})
      app.Tap(name);
    WaitForNextQuestion(number);
    return true;
  }

  // Plays the first exercises, until the path offers the next one. In times tables, that's the same kind of exercise
  // again.
  void ReachPath(const std::string& product) {
    const bool isTables = product == "tables";
    const std::string next = isTables             ? "learnButton/button"
                             : product == "spell" ? "wordsButton/button"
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

  // Returns the stars in times tables, and leaves the page with them open.
  std::string Stars() {
    ReachPath("tables");
    app.Tap("targetOverviewButton");
    return app.TextOf("figures/total/number");
  }
};
