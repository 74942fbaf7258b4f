// The child types a number, which is shown with its unit and with thousands separators.
//
// Question fields: `a` is the answer. `b` is the unit after it; if that's blank, `c` is the unit before it.
#pragma once

#include "engine/values/Decimal.h"
#include "questionstyles/numbers/QSEqn.h"

class QSText : public QSEqn {
 public:
  void LoadQuestion(const Question& questionData) override;

 private:
  static constexpr size_t maxAnswerLength = 11;

  std::string typed;  // only the typed keys, without the unit and thousands separators
  std::string units;
  bool prependUnits = false;
  Decimal correctResponse;

  void TypeKey(const std::string& key) override;
  void DeleteLastDigit() override;
  void CheckAnswer() override;
  void SetTypedText(std::string keys);
  std::string TypedNumberWithCommas();
};
