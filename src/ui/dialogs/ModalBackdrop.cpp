#include "ui/dialogs/ModalBackdrop.h"

#include <algorithm>
#include <vector>

#include "engine/objects/Stage.h"

COMPONENT(ModalBackdrop)

static std::vector<const ModalBackdrop*> shownBackdrops;

// Returns a key that sorts objects in drawing order.
static std::vector<int> DrawOrder(const SceneObject& object) {
  std::vector<int> place;
  const SceneObject* part = &object;
  for (; part->Parent(); part = part->Parent()) place.push_back(part->SiblingIndex());
  place.push_back(object.IsInSubtreeOf(Stage::Lasting()));
  std::ranges::reverse(place);
  return place;
}

void ModalBackdrop::OnEnable() { shownBackdrops.push_back(this); }
void ModalBackdrop::OnDisable() { std::erase(shownBackdrops, this); }

bool ModalBackdrop::Any() { return !shownBackdrops.empty(); }

bool ModalBackdrop::Covers(const SceneObject& object) {
  return std::ranges::any_of(shownBackdrops,
                             [&](const ModalBackdrop* cover) { return DrawOrder(*cover->object) > DrawOrder(object); });
}
