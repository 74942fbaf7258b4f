#include "ui/dialogs/CoversScreen.h"

#include <algorithm>
#include <vector>

#include "engine/objects/Stage.h"

COMPONENT(CoversScreen)

static std::vector<const CoversScreen*> shownCovers;

// Returns a key that sorts objects in drawing order.
static std::vector<int> PlaceInDrawing(const SceneObject& object) {
  std::vector<int> place;
  const SceneObject* part = &object;
  for (; part->Parent(); part = part->Parent()) place.push_back(part->SiblingIndex());
  place.push_back(object.IsBelow(Stage::Lasting()));
  std::ranges::reverse(place);
  return place;
}

void CoversScreen::OnEnable() { shownCovers.push_back(this); }
void CoversScreen::OnDisable() { std::erase(shownCovers, this); }

bool CoversScreen::Any() { return !shownCovers.empty(); }

bool CoversScreen::Covers(const SceneObject& object) {
  return std::ranges::any_of(
      shownCovers, [&](const CoversScreen* cover) { return PlaceInDrawing(*cover->object) > PlaceInDrawing(object); });
}
