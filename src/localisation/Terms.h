// The app's texts, in the language of the selected locale:
//
//   titleText->SetText(Terms::labelError());
//   titleText->SetText(Format(Terms::messageHi(), student.name));
//
// The terms are the lines of content/texts/terms.txt, and their texts stand beside it, one file for each locale.
// Texts that only one folder needs have a header of their own: see FolderTerm.h.
// Where the name of a term is put together while the app runs: ILocalizationManager::GetTranslation.
#pragma once

#include <string>

#include "localisation/Format.h"

namespace IScriptLocalization {
#define TERM(name) std::string name();
#include "localisation/TermList.h"
#undef TERM
}  // namespace IScriptLocalization

namespace Terms = IScriptLocalization;
