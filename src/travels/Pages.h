// Shared by the passport and the suitcase: pages of slots, with one page shown at a time. If there are more
// placeholders than slots, the others are kept for seasonal slots.
#pragma once

#include <vector>

#include "engine/objects/Layouts.h"

namespace Travels {

inline constexpr char seasonalSlot[] = "seasonal";

// Moves the waiting slots into the pages' placeholders, in order, and adds as many pages as needed. A blank page
// consists of placeholders only.
void PlaceSlotsOnPages(SceneObject& pages, const Template& blankPage, std::vector<Ref<SceneObject>>& waitingSlots);

bool HasPage(const SceneObject& pages, int page);
void ShowOnlyPage(SceneObject& pages, int page);

// Returns the slots of all pages in order, without the placeholders.
std::vector<Ref<SceneObject>> Slots(const SceneObject& pages);

}  // namespace Travels
