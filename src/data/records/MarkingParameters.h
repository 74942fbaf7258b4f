// The product's tuning document "MarkingParameters".
#pragma once

#include <cstdint>

#include "engine/values/Members.h"

struct MarkingParameters {
  // The most mistakes a child can make and still collect the stars
  int32_t allowedIncorrect = 0, allowedIncorrectAddedExtras = 0, allowedIncorrectRevise = 0;
  // How much a question adds to the concept's mistakes if it was answered with 0, 1, 2 or 3 mistakes
  int32_t correctFirst = 0, correctSecond = 0, correctThird = 0, incorrect = 0;

  RECORD(allowedIncorrect, allowedIncorrectAddedExtras, allowedIncorrectRevise, correctFirst, correctSecond,
         correctThird, incorrect)
};

namespace KelvraCore::Questions {
using ::MarkingParameters;
}
