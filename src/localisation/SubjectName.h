#pragma once

#include <string>

#include "core/BuildSettings.h"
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

// A concept's title is English. The 12 times tables are numbered from 1, in Brazil from 401, and have a text; what a
// teacher has made keeps its title.
inline std::string TopicName(int conceptId, const std::string& title) {
  const int table = conceptId > 400 ? conceptId - 400 : conceptId;
  const bool isPackagedTable = BuildSettings::IsProduct(Constants::TABLES) && table >= 1 && table <= 12;
  return isPackagedTable ? Format(Terms::labelXTable(), table) : title;
}
