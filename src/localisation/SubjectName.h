#pragma once

#include <string>

#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "localisation/Terms.h"

// Returns the subject of a product, as shown on its screens: "Times tables".
inline std::string SubjectName(int productId) {
  switch (productId) {
    case Constants::ENGLISH: return Terms::labelEnglish();
    case Constants::TABLES: return Terms::labelTimesTables();
    case Constants::SPELL: return Terms::labelSpelling();
    default: return Terms::labelMaths();
  }
}

// Returns the name of a concept, as shown to the child. Titles are in English, but the names of the 12 times tables are
// translated. Their concept IDs start at 1, or at 401 in Brazil and Portugal. Concepts made by teachers keep their
// title.
inline std::string TopicName(int conceptId, const std::string& title) {
  const int table = conceptId > 400 ? conceptId - 400 : conceptId;
  const bool isPackagedTable = BuildSettings::IsCurrentProduct(Constants::TABLES) && table >= 1 && table <= 12;
  return isPackagedTable ? Format(Terms::labelXTable(), table) : title;
}
