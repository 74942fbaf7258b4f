// What the passport and the suitcase share: pages of slots, of which one is shown, and placeholders for what belongs to
// a season.
#pragma once

#include <string>
#include <vector>

#include "engine/objects/Layouts.h"

namespace Travels {

inline constexpr char seasonalSlot[] = "seasonal";

// Gives the placeholders, in their order, to the slots that wait, and adds as many pages as it takes. A blank page has
// a placeholder in each place.
void PlaceOnPages(SceneObject& pages, const Template& blankPage, std::vector<Ref<SceneObject>>& waiting);

void ShowOnlyPage(SceneObject& pages, int page);

// Of all pages in order, without the placeholders.
std::vector<Ref<SceneObject>> Slots(const SceneObject& pages);

}  // namespace Travels
