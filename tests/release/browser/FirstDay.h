// Takes a guest through their first exercises.
#pragma once

#include <map>
#include <sstream>

#include "ShippedPage.h"

class FirstDay : public ShippedPage {
 protected:
  using ShippedPage::ShippedPage;

  // The buttons to tap on the way to the path, in order of priority: first those that lead on, then those that choose
  // something.
  const std::vector<std::string> buttonsToThePath = {"walkthrough/tooltip/nextButton",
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

  // Answers a question such as "2 × 5 =" on the keypad. Returns false if there's none.
  bool TryToMultiply() {
    if (!app.CanPress("numberpad/Digits1/1")) return false;
    std::stringstream question(app.TextOf("questionLabel"));
    int first = 0, second = 0;
    std::string sign;
    question >> first >> sign >> second;
    const bool isMultiplication = question && sign == "×";
    if (!isMultiplication) return false;

    AnswerOnKeypad(std::to_string(first * second));
    return true;
  }
  // Skips a sliding or ordering question by saving it as tricky. Returns false if there's none. In the placement test,
  // `buttonsToThePath` taps the Skip button instead.
  bool TryToSaveAsTricky() {
    if (!app.CanPress("helpButton")) return false;
    const bool isTooHard = app.IsShown("QSSliding") || app.IsShown("QSOrdering");
    if (!isTooHard) return false;

    const std::string questionNumber = app.TextOf("questionNumber");
    app.Tap("helpButton");
    app.Tap("Sidebar/Options/TrickyQuestions");
    app.Tap("choiceModal/modal/buttons/primaryButton");
    WaitForQuestionAfter(questionNumber);
    return true;
  }

  // Plays the first exercises, until the path offers the next one. In times tables, that's the same kind of exercise
  // again.
  void ReachPath(const std::string& product) {
    const std::map<std::string, std::string> nextExercises = {{"maths", "NTWButton/button"},
                                                              {"english", "NTWButton/button"},
                                                              {"tables", "learnButton/button"},
                                                              {"spell", "wordsButton/button"}};
    const std::string& nextExercise = nextExercises.at(product);
    app.TapUntil(nextExercise, buttonsToThePath);
    const bool hasFinishedAnExercise = app.IsShown("tick");
    if (product != "tables" || hasFinishedAnExercise) return;

    app.Tap(nextExercise);
    app.TapUntil("table2/options/Tricky", buttonsToThePath);
    app.Tap("table2/options/Tricky");
    app.TapUntil("turning/confirmButton", {"turning/nextButton"});
    app.Tap("turning/confirmButton");
    app.TapUntil(nextExercise, buttonsToThePath, [this] { return TryToMultiply() || TryToSaveAsTricky(); });
  }

  // Returns the stars that the path of times tables shows, and leaves the page with them open.
  std::string Stars() {
    app.Tap("targetOverviewButton");
    return app.TextOf("figures/total/number");
  }
};
