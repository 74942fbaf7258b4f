// The app's strings, in the language of the selected locale:
//
//   titleText->SetText(Terms::labelError());
//   titleText->SetText(Format(Terms::messageHi(), student.name));
//
// The terms are listed in content/texts/terms.txt. Their text is next to it, in one file for each locale.
// Strings that only one folder needs have their own header: see FolderTerm.h.
// If the name of a term is only known at run time, use ILocalizationManager::GetTranslation.
#pragma once

#include <string>

#include "localisation/Format.h"

namespace IScriptLocalization {
#define TERM(name) std::string name();
#include "localisation/TermList.h"
#undef TERM
}  // namespace IScriptLocalization

namespace Terms = IScriptLocalization;
