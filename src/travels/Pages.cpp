#include "travels/Pages.h"

#include <fmt/format.h>

namespace Travels {

// Moves waiting slots into the page's placeholders. Returns false if no slot was moved.
static bool FillPlaceholders(SceneObject& page, std::vector<Ref<SceneObject>>& waiting) {
  const size_t before = waiting.size();
  for (const Ref<SceneObject>& placeholder : page.Children()) {
    if (placeholder->name != seasonalSlot || waiting.empty()) continue;
    Ref<SceneObject> slot = waiting.front();
    waiting.erase(waiting.begin());
    slot->SetParent(&page, SceneObject::Keep::LocalTransform);
    slot->SetSiblingIndex(placeholder->SiblingIndex());
    slot->SetLocalPosition(placeholder->LocalPosition());
    Destroy(placeholder);
  }
  return waiting.size() < before;
}

void PlaceSlotsOnPages(SceneObject& pages, const Template& blankPage, std::vector<Ref<SceneObject>>& waiting) {
  for (const Ref<SceneObject>& page : pages.Children()) FillPlaceholders(*page, waiting);
  while (!waiting.empty()) {
    Ref<SceneObject> page = Instantiate(blankPage, &pages);
    page->name = fmt::format("Page{}", pages.ChildCount());
    if (!FillPlaceholders(*page, waiting)) return Destroy(page);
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
