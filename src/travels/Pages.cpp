#include "travels/Pages.h"

#include <fmt/format.h>

namespace Travels {

// Moves waiting slots into the page's placeholders. Returns false if no slot was moved.
static bool FillPlaceholders(SceneObject& page, std::vector<Ref<SceneObject>>& waitingSlots) {
  const size_t countBefore = waitingSlots.size();
  for (const Ref<SceneObject>& placeholder : page.Children()) {
    const bool isPlaceholder = placeholder->name == seasonalSlot;
    if (!isPlaceholder || waitingSlots.empty()) continue;

    Ref<SceneObject> slot = waitingSlots.front();
    waitingSlots.erase(waitingSlots.begin());
    slot->SetParent(&page, SceneObject::Keep::LocalTransform);
    slot->SetSiblingIndex(placeholder->SiblingIndex());
    slot->SetLocalPosition(placeholder->LocalPosition());
    Destroy(placeholder);
  }
  return waitingSlots.size() < countBefore;
}

void PlaceSlotsOnPages(SceneObject& pages, const Template& blankPage, std::vector<Ref<SceneObject>>& waitingSlots) {
  for (const Ref<SceneObject>& page : pages.Children()) FillPlaceholders(*page, waitingSlots);

  while (!waitingSlots.empty()) {
    Ref<SceneObject> newPage = Instantiate(blankPage, &pages);
    newPage->name = fmt::format("Page{}", pages.ChildCount());
    const bool hasRoom = FillPlaceholders(*newPage, waitingSlots);
    if (!hasRoom) return Destroy(newPage);  // or this would never end
  }
}

bool HasPage(const SceneObject& pages, int page) { return page >= 0 && page < int(pages.ChildCount()); }

void ShowOnlyPage(SceneObject& pages, int page) {
  for (const Ref<SceneObject>& candidate : pages.Children()) {
    const bool isShown = candidate->SiblingIndex() == page;
    candidate->SetActive(isShown);
  }
}

std::vector<Ref<SceneObject>> Slots(const SceneObject& pages) {
  std::vector<Ref<SceneObject>> slots;
  for (const Ref<SceneObject>& page : pages.Children())
    for (const Ref<SceneObject>& slot : page->Children())
      if (slot->name != seasonalSlot) slots.push_back(slot);
  return slots;
}

}  // namespace Travels
