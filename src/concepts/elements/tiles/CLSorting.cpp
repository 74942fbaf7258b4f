#include "concepts/elements/tiles/CLSorting.h"

#include <numeric>

#include "concepts/scrolling/Kinds.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "core/colours/BrandColor.h"
#include "engine/overlap/Area.h"
#include "engine/ui/Layout.h"
#include "engine/values/Random.h"

COMPONENT(CLSorting)
LAYOUT_KIND("sorting", "concepts/CLSorting")

void CLSorting::SetUpFrames() {
  const int minHeight = IsLayoutHorizontal() ? 650 : 450;
  SetHeight(std::max(record.height, minHeight));
  verticalForm->SetActive(!IsLayoutHorizontal());
  horizontalForm->SetActive(IsLayoutHorizontal());
  SetUpTilePositions();

  frames.assign(OptionTiles.begin(), OptionTiles.end());
  for (int i = 0; i < NumberOfBottomTiles(); i++) {
    const Ref<SortingBox> box = Instantiate<SortingBox>(boxTemplate, &Boxes());
    box->index = i;
    AnswerTiles.push_back(box);
    frames.push_back(box->title);
  }
}

// Returns the numbers from 0 to count - 1, either in order or shuffled.
static std::vector<int> Indices(int count, bool shuffled) {
  std::vector<int> indices(count);
  std::iota(indices.begin(), indices.end(), 0);
  if (shuffled) Random::Shuffle(indices);
  return indices;
}

// Puts the tiles in one line, or in two columns of four. Each tile gets a marker. If there are only seven tiles for two
// columns, the eighth marker stays empty.
void CLSorting::SetUpTilePositions() {
  constexpr int columnLength = 4;
  const int tileCount = NumberOfTopTiles();
  const int lineLength = UseTwoColumn() ? columnLength : tileCount;
  const int markerCount = UseTwoColumn() ? 2 * columnLength : tileCount;
  if (IsLayoutHorizontal()) Markers().SetRows(lineLength);
  for (int i = 0; i < markerCount; i++) Instantiate(markerTemplate, Markers().object.Get());

  // Both columns have the same order: tiles 0 and 4 are next to each other, and so are 1 and 5.
  const std::vector<int> order = Indices(lineLength, record.shuffled);
  for (int i = 0; i < int(Markers().object->ChildCount()); i++) {
    const int lineStart = i / lineLength * lineLength;
    const int indexInLine = order[i % lineLength];
    const Ref<SceneObject> marker = Markers().object->Child(lineStart + indexInLine);
    const Ref<SceneObject> placeholder = marker->Child(0);
    const bool isUsed = i < tileCount;
    placeholder->SetActive(isUsed);
    if (isUsed) AddTile(marker);
  }
}

void CLSorting::AddTile(const Ref<SceneObject>& marker) {
  const Ref<CFSortingTile> tile = Instantiate<CFSortingTile>(tileTemplate, marker.Get());
  tile->marker = marker;
  OptionTiles.push_back(tile);
}

void CLSorting::SetUpProperties() {
  if (IsLayoutHorizontal()) {
    SetFrameSizes();
    UpdateAnswerTileColors();
  }
  Markers().SetCellSize(OptionTiles[0]->object->Size());
  for (const Ref<CFSortingTile>& tile : OptionTiles) {
    tile->SetUp();
    if (tile->record.startInCategory) tile->MoveToStartingCategory();
  }
  ResizeBoxes();
}

void CLSorting::SetFrameSizes() {
  constexpr Vec2 smallest(124, 50), padding(TaskTile::contentPadding, TaskTile::contentPadding);
  Vec2 size(UseTwoColumn() ? 185 : 460, 100);
  if (record.scaleTiles) {
    size = smallest;
    for (const Ref<CFSortingTile>& tile : OptionTiles) size = tile->GetSizeOfLargestElement(size);
    size += padding;
  }
  for (const Ref<CFSortingTile>& tile : OptionTiles) tile->Resize(size);
}

void CLSorting::UpdateAnswerTileColors() {
  using namespace BrandColor;
  struct BoxColors {
    Color border, fill;
  };
  std::vector<BoxColors> palette = {{SortingBorderYellow, SortingFillYellow},
                                    {SortingBorderLightBlue, SortingFillLightBlue},
                                    {SortingBorderViolet, SortingFillViolet},
                                    {SortingBorderOrange, SortingFillOrange},
                                    {SortingBorderMagenta, SortingFillMagenta}};
  Random::Shuffle(palette);
  for (const Ref<SortingBox>& box : AnswerTiles) {
    const BoxColors& colors = palette[box->index];
    box->border->SetColor(colors.border);
    box->FillColor = colors.fill;
  }
}

int CLSorting::ExpectedTileCount(const SortingBox& box, int boxToEnlarge) const {
  const bool getsAnother = box.index == boxToEnlarge && box.TileCount() < box.MaxTiles();
  return box.TileCount() + getsAnother;
}

// Returns how many tiles each box has room for, at least. Usually, that's two. When a box needs more, the emptier boxes
// shrink to make room for its tiles, but always keep room for one of their own. If that isn't enough, ScaleBoxesToFit
// scales all boxes down.
float CLSorting::MinTileSpaces(int boxToEnlarge) const {
  constexpr int usualTileSpaces = 2;
  int surplus = 0;  // tiles that need more than the usual space
  for (const Ref<SortingBox>& box : AnswerTiles)
    surplus += std::max(0, ExpectedTileCount(*box, boxToEnlarge) - usualTileSpaces);
  const float shareOfRest = float(MaxTopTiles() - surplus) / NumberOfBottomTiles();
  return std::clamp<float>(shareOfRest, 1, usualTileSpaces);
}

void CLSorting::ResizeBoxes(int boxToEnlarge) {
  const bool growsInHeight = IsLayoutHorizontal();  // in the vertical form, boxes grow in width
  const float tileGap = growsInHeight ? 4 : 8;
  const float boxGap = growsInHeight ? 14 : 16;
  const float minTileSpaces = MinTileSpaces(boxToEnlarge);
  const Vec2 tileSize = OptionTiles[0]->object->Size();

  float totalLength = -boxGap;  // there is one gap fewer than there are boxes
  for (const Ref<SortingBox>& box : AnswerTiles) {
    const int tileCount = ExpectedTileCount(*box, boxToEnlarge);
    const float tileSpaces = std::clamp<float>(tileCount, minTileSpaces, box->MaxTiles());
    const Edges& margin = box->Content().Margin();
    Vec2 size = box->object->Size();
    if (growsInHeight) size.y = (tileSize.y + tileGap) * tileSpaces + margin.top + margin.bottom;
    else size.x = (tileSize.x + tileGap) * tileSpaces + margin.left + margin.right;
    box->Resize(size);
    totalLength += (growsInHeight ? size.y : size.x) + boxGap;
  }
  ScaleBoxesToFit(totalLength);
}

// If one box has most of the tiles, there may not be enough room, so this scales the boxes down.
void CLSorting::ScaleBoxesToFit(float totalLength) {
  const float available = IsLayoutHorizontal() ? Height() : object->Width();
  Boxes().SetScale(std::min(1.f, available / totalLength));
  if (IsLayoutHorizontal()) Boxes().SetHeight(std::max(available, totalLength));
  else Boxes().SetWidth(std::max(available, totalLength));
  LayoutNow(Boxes());
}

// --- Sorting

Ref<CFSortingTile> CLSorting::SelectedTile() const {
  auto found = std::ranges::find_if(OptionTiles, [](const Ref<CFSortingTile>& tile) { return tile->selected; });
  return found == OptionTiles.end() ? nullptr : *found;
}

int CLSorting::GetClosestAnswerTile(const CFSortingTile& tile) const {
  auto boundsOf = [](const Component& component) { return component.object->Get<Area>()->Bounds(); };
  const Rect tileBounds = boundsOf(tile);
  std::vector<Ref<SortingBox>> touched = AnswerTiles;
  std::erase_if(touched, [&](const Ref<SortingBox>& box) { return !boundsOf(*box).Overlaps(tileBounds); });
  if (touched.empty()) return sortTileToNone;

  const Vec2 centre = tileBounds.Centre();
  auto distanceTo = [&](const Ref<SortingBox>& box) {
    const Rect bounds = boundsOf(*box);
    const Vec2 nearestPoint(std::clamp(centre.x, bounds.Left(), bounds.Right()),
                            std::clamp(centre.y, bounds.Bottom(), bounds.Top()));
    return Distance(centre, nearestPoint);
  };
  return std::ranges::min(touched, {}, distanceTo)->index;
}

void CLSorting::SortTile(CFSortingTile& tile, int boxIndex) {
  tile.SetSelected(false);
  Ref<SortingBox> box;
  if (boxIndex != sortTileToNone) box = AnswerTiles[boxIndex];
  const bool hasRoom = box && (IsLayoutHorizontal() || box->TileCount() < box->MaxTiles());
  if (hasRoom) tile.MoveInto(*box);
  else tile.FlyBack();
  ResizeBoxes();
}

void CLSorting::SetAnswerTilesToDefaultState() {
  for (const Ref<SortingBox>& box : AnswerTiles) box->SetDefaultState();
}

void CLSorting::SetAnswerTilesToReadyState(int hovered) {
  if (!IsLayoutHorizontal()) return;
  for (const Ref<SortingBox>& box : AnswerTiles) {
    if (box->index == hovered) box->SetHoverState();
    else box->SetReadyState();
  }
}

void CLSorting::OnPointerClick(const PointerEvent& event) {
  Page().PrioritiseLayout(*this);
  if (Ref<CFSortingTile> tile = SelectedTile()) SortTile(*tile, sortTileToNone);
}

void CLSorting::Grade() {
  const bool areAllSorted = std::ranges::all_of(OptionTiles, [](const auto& tile) { return tile->IsSorted(); });
  if (!areAllSorted) return Page().MarkAsIncomplete();

  // Check this before grading the tiles, because that sends the wrong ones back.
  const bool isCorrect = std::ranges::all_of(OptionTiles, [](const auto& tile) { return tile->IsCorrect(); });
  for (const Ref<CFSortingTile>& tile : OptionTiles) tile->Grade();
  ResizeBoxes();
  if (isCorrect) Page().MarkCorrect(*this);
  else Page().MarkIncorrect(*this);
}

void CLSorting::Reset() {
  for (const Ref<CFSortingTile>& tile : OptionTiles) {
    if (tile->locked) continue;
    tile->FlyBack();
    tile->SetSelected(false);
    tile->SetSelectedState();  // also removes the cross from a tile that wasn't selected
  }
  ResizeBoxes();
}
