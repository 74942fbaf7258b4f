#pragma once

#include <string>

#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "localisation/Terms.h"

// The subject of a product, as shown on its screens: "Times tables".
inline std::string SubjectName(int productId) {
  switch (productId) {
    case Constants::ENGLISH: return Terms::labelEnglish();
    case Constants::TABLES: return Terms::labelTimesTables();
    case Constants::SPELL: return Terms::labelSpelling();
    default: return Terms::labelMaths();
  }
}

// Titles of concepts are in English. But the 12 times tables have translated names: their concept IDs start at 1, or at
// 401 in Brazil. Concepts made by teachers keep their title.
inline std::string TopicName(int conceptId, const std::string& title) {
  const int table = conceptId > 400 ? conceptId - 400 : conceptId;
  const bool isPackagedTable = BuildSettings::IsProduct(Constants::TABLES) && table >= 1 && table <= 12;
  return isPackagedTable ? Format(Terms::labelXTable(), table) : title;
}
