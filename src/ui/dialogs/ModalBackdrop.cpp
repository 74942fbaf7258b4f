#include "ui/dialogs/ModalBackdrop.h"

#include <algorithm>
#include <vector>

#include "engine/objects/Stage.h"

COMPONENT(ModalBackdrop)

static std::vector<const ModalBackdrop*> shownBackdrops;

// Returns a key that sorts objects in drawing order: the layer, and then the sibling index at each level below it.
static std::vector<int> DrawOrder(const SceneObject& object) {
  std::vector<int> order;
  for (const SceneObject* ancestor = &object; ancestor->Parent(); ancestor = ancestor->Parent())
    order.push_back(ancestor->SiblingIndex());
  const bool isAboveScene = object.IsInSubtreeOf(Stage::Lasting());
  order.push_back(isAboveScene);
  std::ranges::reverse(order);
  return order;
}

void ModalBackdrop::OnEnable() { shownBackdrops.push_back(this); }
void ModalBackdrop::OnDisable() { std::erase(shownBackdrops, this); }

bool ModalBackdrop::Any() { return !shownBackdrops.empty(); }

bool ModalBackdrop::Covers(const SceneObject& object) {
  auto isAbove = [&](const ModalBackdrop* backdrop) { return DrawOrder(*backdrop->object) > DrawOrder(object); };
  return std::ranges::any_of(shownBackdrops, isAbove);
}
