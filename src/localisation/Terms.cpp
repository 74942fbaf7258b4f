#include "localisation/Terms.h"

#include "localisation/ILocalizationManager.h"

#define TERM(name) \
  std::string IScriptLocalization::name() { return ILocalizationManager::GetTranslation(#name); }
#include "localisation/TermList.h"
#undef TERM
