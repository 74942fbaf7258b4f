// The documents of concept pages: from the content bucket while the device is online, else the packaged ones.
#pragma once

#include <string>

#include "core/Util.h"

// Where a concept's document stands in the concept bucket. Scrolling pages and paged explanations have one each.
std::string ConceptDocumentKey(int conceptId, bool scrollingConcept);

namespace Util {

// An empty asset when there is none. A scrolling page without a document gets the paged explanation's.
Task<TextAsset> LoadConceptFromS3(int conceptId, bool scrollingConcept);
// Of this name, else of the product, else the one of maths.
Task<TextAsset> LoadGlossaryFromS3(std::string glossaryFileName);

}  // namespace Util
