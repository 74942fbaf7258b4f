#include "concepts/elements/counters/CEArrays.h"

#include <set>

#include "concepts/scrolling/Kinds.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "core/content/AssetManager.h"
#include "engine/ui/Layout.h"

COMPONENT(CEArrays)
ELEMENT_KIND("arrays", "concepts/CEArrays")

void CEArrays::SetUpProperties() {
  CreateTiles();
  CreateUnsortedCounters();
  Reset();
  if (!StartsWithUnsortedCounters()) staticTilesContainer->object->Add<TileCanvas>();
  if (IsStatic()) DisableInput();

  LayoutNow(*arraysLayoutFitter);
  object->SetSize(arraysLayoutFitter->Size());
  // Where it can be depends on its size.
  SetX(record.x);
  SetY(record.y);
}

void CEArrays::CreateTiles() {
  const int columns = NumberOfTilesAlongXAxis();
  staticTilesContainer->SetColumns(columns);
  for (int i = 0; i < columns * NumberOfTilesAlongYAxis(); i++) {
    const int row = i / columns;
    const int column = i % columns;
    const std::string coordinates = fmt::format("({},{})", row, column);
    const Ref<StaticTile> tile = Instantiate<StaticTile>(tileCounterTemplate, staticTilesContainer->object.Get());
    tile->index = i;
    tile->locked = record.lockedValueCoordinates.contains(coordinates);
    tile->image->SetPicture(AssetManager::GetConceptSprite(record.tileCounterImageName));
    staticTiles.push_back(tile);
  }
}

void CEArrays::CreateUnsortedCounters() {
  unsortedCountersContainer->SetActive(StartsWithUnsortedCounters());
  for (int i = 0; i < NumberOfUnsortedCounters(); i++) {
    auto counter = Instantiate<UnsortedCounter>(unsortedCounterTemplate, unsortedCountersContainer.Get());
    counter->initialPosition = unsortedPositions.at(i);
    counter->image->SetPicture(AssetManager::GetConceptSprite(record.unsortedCounterImageName));
    unsortedCounters.push_back(counter);
  }
}

void CEArrays::Reset() {
  for (const Ref<UnsortedCounter>& counter : unsortedCounters) counter->ReturnToPile();
  selectedTileIndices.clear();
  UpdateTiles();
}

// In a grid with a pile, only locked tiles show a picture, because the loose counters have their own.
void CEArrays::UpdateTiles(bool withOverlays) {
  for (const Ref<StaticTile>& tile : staticTiles) {
    const bool isPlaced = !StartsWithUnsortedCounters() && !tile->locked && IsFilled(tile->index);
    tile->image->object->SetActive(tile->locked || isPlaced);
    tile->overlay->SetActive(withOverlays && isPlaced);
  }
}

Ref<UnsortedCounter> CEArrays::CounterOn(int tile) const {
  auto found = std::ranges::find_if(unsortedCounters, [&](const auto& counter) { return counter->index == tile; });
  return found == unsortedCounters.end() ? nullptr : *found;
}

// Returns true if the counters form the right rectangle. It may be anywhere on the grid, but mustn't be rotated.
bool CEArrays::CheckAnswer() const {
  std::set<int> filledColumns, filledRows;
  int filledCount = 0;
  for (int i = 0; i < int(staticTiles.size()); i++) {
    if (!IsFilled(i)) continue;
    filledColumns.insert(i % NumberOfTilesAlongXAxis());
    filledRows.insert(i / NumberOfTilesAlongXAxis());
    filledCount++;
  }
  if (filledCount == 0) return false;

  const int width = std::clamp(record.targetValueXAxis, 0, MaxValue());
  const int height = std::clamp(record.targetValueYAxis, 0, maxTilesAlongYAxis);
  auto span = [](const std::set<int>& lines) { return *lines.rbegin() - *lines.begin() + 1; };
  // With the right width, height and number of counters, there can't be any gaps.
  return filledCount == width * height && span(filledColumns) == width && span(filledRows) == height;
}

void CEArrays::Grade() {
  if (Ungraded() || IsStatic()) return;
  if (!CheckAnswer()) return Page().MarkIncorrect(*this);
  DisableInput();
  Page().MarkCorrect(*this);
}

void CEArrays::DisableInput() {
  for (const Ref<StaticTile>& tile : staticTiles) tile->SetEnabled(false);
  for (const Ref<UnsortedCounter>& counter : unsortedCounters) counter->SetEnabled(false);
  if (Ref<TileCanvas> canvas = staticTilesContainer->object->Get<TileCanvas>()) canvas->SetEnabled(false);
}
