#include "travels/Pages.h"

#include <fmt/format.h>

namespace Travels {

// Moves waiting slots into the page's placeholders. Returns false if no slot was moved.
static bool FillPlaceholders(SceneObject& page, std::vector<Ref<SceneObject>>& waitingSlots) {
  const size_t before = waitingSlots.size();
  for (const Ref<SceneObject>& placeholder : page.Children()) {
    if (placeholder->name != seasonalSlot || waitingSlots.empty()) continue;
    Ref<SceneObject> slot = waitingSlots.front();
    waitingSlots.erase(waitingSlots.begin());
    slot->SetParent(&page, SceneObject::Keep::LocalTransform);
    slot->SetSiblingIndex(placeholder->SiblingIndex());
    slot->SetLocalPosition(placeholder->LocalPosition());
    Destroy(placeholder);
  }
  return waitingSlots.size() < before;
}

void PlaceSlotsOnPages(SceneObject& pages, const Template& blankPage, std::vector<Ref<SceneObject>>& waitingSlots) {
  for (const Ref<SceneObject>& page : pages.Children()) FillPlaceholders(*page, waitingSlots);
  while (!waitingSlots.empty()) {
    Ref<SceneObject> page = Instantiate(blankPage, &pages);
    page->name = fmt::format("Page{}", pages.ChildCount());
    if (!FillPlaceholders(*page, waitingSlots)) return Destroy(page);
  }
}

void ShowOnlyPage(SceneObject& pages, int page) {
  for (const Ref<SceneObject>& each : pages.Children()) each->SetActive(each->SiblingIndex() == page);
}

std::vector<Ref<SceneObject>> Slots(const SceneObject& pages) {
  std::vector<Ref<SceneObject>> slots;
  for (const Ref<SceneObject>& page : pages.Children())
    for (const Ref<SceneObject>& slot : page->Children())
      if (slot->name != seasonalSlot) slots.push_back(slot);
  return slots;
}

}  // namespace Travels
