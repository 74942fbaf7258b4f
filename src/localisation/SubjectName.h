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

// A concept's title is English. Those of times tables are numbered from 1, in Brazil from 401, and have a text.
inline std::string TopicName(int conceptId, const std::string& title) {
  return BuildSettings::IsProduct(Constants::TABLES) ? Format(Terms::labelXTable(), conceptId % 400) : title;
}
