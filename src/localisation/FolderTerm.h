// Strings that only one folder needs are in content/texts/en-GB/FOLDER.txt. The build generates a header from each of
// these files, so that adding a string only recompiles that folder:
//
//   #include "localisation/terms/games.h"
//   title->SetText(Terms::wordGamesWellDone());
#pragma once

#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"

#define FOLDER_TERM(name)                                                           \
  namespace IScriptLocalization {                                                   \
  inline std::string name() { return ILocalizationManager::GetTranslation(#name); } \
  }
