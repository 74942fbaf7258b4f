// A number line on which the child taps the numbers that the question asks for, and no others.
//
// Question fields: `a` has these numbers, "3,4,5". If `b` is "10", the line is 0–10, otherwise 0–20.
#pragma once

#include "questionstyles/numberline/NumberLineStyle.h"

class QSNLTap : public NumberLineStyle {
 public:
  void LoadQuestion(const Question& questionData) override;

 private:
  struct LabelState {
    bool isPointedAt = false;
    int freshMistakes = 0;  // recent wrong taps; the number stays red at least until this is 0
  };
  std::set<int> remaining;
  std::vector<LabelState> states;  // indexed by number

  void Tap(int number);
  void ShowMistake(int number);
};
