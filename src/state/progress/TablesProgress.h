// What the child's document has about each times table, in "timesTablesData".
#pragma once

#include "engine/values/Json.h"

Json NewTableProgress();  // for a table without any answers

// All answers that show how well the child knows a table.
struct TableAnswers {
  int answered = 0, correct = 0;

  explicit TableAnswers(const Json& table) {
    for (auto name : {"accuracyLearn", "accuracy60sLast", "accuracy60sPrev"}) {
      answered += table[name].Get("answered", 0);
      correct += table[name].Get("correct", 0);
    }
  }
  double Accuracy() const { return answered > 0 ? double(correct) / answered : 0; }
  bool AreAccurate() const { return int64_t(correct) * 10 > int64_t(answered) * 9; }  // more than nine out of ten
};
