// A number line on which the child taps the numbers that the question asks for, and no other.
//
// Texts: `a` these numbers, "3,4,5"; `b` "10" for the line 0–10, anything else for 0–20.
#pragma once

#include "questionstyles/numberline/NumberLineStyle.h"

class QSNLTap : public NumberLineStyle {
 public:
  void LoadQuestion(const Question& questionData) override;

 private:
  struct LabelState {
    bool isPointedAt = false;
    int freshMistakes = 0;  // taps whose red has not been shown long enough
  };
  std::set<int> remaining;
  std::vector<LabelState> states;  // by number

  void Tap(int number);
  void ShowMistake(int number);
};
