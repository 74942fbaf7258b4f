#include "questionstyles/falling/FallingTiles.h"

#include "engine/input/Pointer.h"
#include "engine/tasks/Waits.h"
#include "engine/tweens/Tween.h"
#include "engine/widgets/Button.h"

COMPONENT(FallingTile)
COMPONENT(FallingTiles)

Ref<SceneObject> FallingTiles::Add(const SceneObject& tileTemplate, const std::string& value, int xOffset,
                                   std::function<void()> onPop) {
  Ref<SceneObject> tile = Duplicate(tileTemplate, column.Get());
  tile->SetLocalPosition(startPoint->ConvertPointTo(*column, {100.f * xOffset, 0}));
  tile->Add<FallingTile>()->value = value;
  tile->Get<Button>()->onClick.Add(this, [tile, onPop] {
    onPop();
    Destroy(tile);
  });
  // Pops the tile as soon as it's touched. By the time a slow finger lifts, the tile would have fallen away from it.
  ListenToPointer(*tile, PointerKind::Down, this, [tile](const PointerEvent& event) {
    Input::IgnoreSecondTap();  // a double tap would pop the next tile that falls into this place
    tile->Get<Button>()->OnPointerClick(event);
  });
  tiles.push_back(tile);
  return tile;
}

// Starts one tile after another. A tile falls for as long as it takes to start them all, and then begins again at the
// top, so the stream of tiles never ends.
Task<void> FallingTiles::BeginTileAnimations(float tileDelay) {
  constexpr float tileDistance = 240;
  const float count = float(tiles.size());
  for (size_t i = 0; i < tiles.size(); ++i) {
    if (const Ref<SceneObject> tile = tiles[i]) {  // null if it has been popped
      const float endY = tile->LocalPosition().y - count * tileDistance;
      Tweens::MoveLocalYTo(*tile, endY, count * tileDelay).With(Ease::Linear).Loop(-1);
    }
    co_await Seconds(tileDelay);
  }
}
