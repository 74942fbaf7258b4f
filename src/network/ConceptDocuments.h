// Loads the documents for concept pages: from the content bucket if the device is online, or else the packaged ones.
#pragma once

#include <string>

#include "core/Util.h"

// Returns the key of a concept's document in the concept bucket. Scrolling pages and paged explanations have separate
// documents.
std::string ConceptDocumentKey(int conceptId, bool scrollingConcept);

namespace Util {

// If a scrolling page has no document, returns the packaged paged explanation instead. Returns an empty asset if
// there's neither.
Task<TextAsset> LoadConceptFromS3(int conceptId, bool scrollingConcept);
// Returns the glossary with this name, or else the product's, or else the one for maths.
Task<TextAsset> LoadGlossaryFromS3(std::string glossaryFileName);

}  // namespace Util
