// Creates the elements of a page's record on an empty page.
#pragma once

#include "concepts/paged/CEStructures.h"

class PagedConceptManager;
class SceneObject;

namespace paged {

void BuildPage(PagedConceptManager& manager, SceneObject& page, const CEStructures::ACDPage& record);

}  // namespace paged
