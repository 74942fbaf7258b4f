// Texts that one folder needs stand in content/texts/en-GB/FOLDER.txt. The build makes a header of each such file, so
// that a new text compiles only that folder again:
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
