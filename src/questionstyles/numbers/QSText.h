// The child types a number that is shown with its unit, and with commas between its thousands.
//
// Texts: `a` is the answer, `b` the unit behind it, or else `c` the unit before it.
#pragma once

#include "engine/values/Decimal.h"
#include "questionstyles/numbers/QSEqn.h"

class QSText : public QSEqn {
 public:
  void LoadQuestion(const Question& questionData) override;

 private:
  static constexpr size_t maxAnswerLength = 11;

  std::string typed;  // the keys alone, without unit and commas between thousands
  std::string units;
  bool prependUnits = false;
  Decimal correctResponse;

  void TypeKey(const std::string& key) override;
  void DeleteLast() override;
  void CheckAnswer() override;
  void SetTyped(std::string keys);
  std::string GroupedNumber();
};
