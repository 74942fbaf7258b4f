#pragma once

#include <string>

#include "core/Constants.h"
#include "localisation/Terms.h"

// What a product teaches, as its screens say it: "Times tables".
inline std::string SubjectName(int productId) {
  switch (productId) {
    case Constants::ENGLISH: return Terms::labelEnglish();
    case Constants::TABLES: return Terms::labelTimesTables();
    case Constants::SPELL: return Terms::labelSpelling();
    default: return Terms::labelMaths();
  }
}
