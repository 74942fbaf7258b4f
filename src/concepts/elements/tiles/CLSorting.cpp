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
  SetHeight(std::max(record.height, IsLayoutHorizontal() ? 650 : 450));
  verticalForm->SetActive(!IsLayoutHorizontal());
  horizontalForm->SetActive(IsLayoutHorizontal());
  SetUpTilePositions();
  frames.assign(OptionTiles.begin(), OptionTiles.end());
  for (int i = 0; i < NumberOfBottomTiles(); i++) {
    AnswerTiles.push_back(Instantiate<SortingBox>(boxTemplate, &Boxes()));
    AnswerTiles.back()->index = i;
    frames.push_back(AnswerTiles.back()->title);
  }
}

// If there are two columns, both are shuffled the same way.
void CLSorting::SetUpTilePositions() {
  const int count = NumberOfTopTiles(), inLine = UseTwoColumn() ? 4 : count;
  if (IsLayoutHorizontal()) Markers().SetRows(inLine);
  for (int i = 0; i < (UseTwoColumn() ? 2 * inLine : count); i++) Instantiate(markerTemplate, Markers().object.Get());
  std::vector<int> places(inLine);
  std::iota(places.begin(), places.end(), 0);
  if (record.shuffled) Random::Shuffle(places);
  for (int i = 0; i < int(Markers().object->ChildCount()); i++) {
    Ref<SceneObject> marker = Markers().object->Child(i / inLine * inLine + places[i % inLine]);
    marker->Child(0)->SetActive(i < count);
    if (i >= count) continue;
    OptionTiles.push_back(Instantiate<CFSortingTile>(tileTemplate, marker.Get()));
    OptionTiles.back()->marker = marker;
  }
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
  std::vector<std::pair<Color, Color>> palette = {{SortingBorderYellow, SortingFillYellow},
                                                  {SortingBorderLightBlue, SortingFillLightBlue},
                                                  {SortingBorderViolet, SortingFillViolet},
                                                  {SortingBorderOrange, SortingFillOrange},
                                                  {SortingBorderMagenta, SortingFillMagenta}};
  Random::Shuffle(palette);
  for (const Ref<SortingBox>& box : AnswerTiles) {
    box->border->SetColor(palette[box->index].first);
    box->FillColor = palette[box->index].second;
  }
}

// Each box starts with room for two tiles. When one needs more, it grows, and emptier boxes shrink.
void CLSorting::ResizeBoxes(int boxToEnlarge) {
  constexpr int defaultTileSpaces = 2;
  const bool grows = IsLayoutHorizontal();  // boxes grow in height; in the vertical form, in width
  const float tileGap = grows ? 4 : 8, boxGap = grows ? 14 : 16;
  auto estimated = [&](const SortingBox& box) {
    return box.TileCount() + (box.index == boxToEnlarge && box.TileCount() < box.MaxTiles());
  };
  int surplus = 0;
  for (const Ref<SortingBox>& box : AnswerTiles) surplus += std::max(0, estimated(*box) - defaultTileSpaces);
  const float fewest = std::clamp<float>(float(MaxTopTiles() - surplus) / NumberOfBottomTiles(), 1, defaultTileSpaces);

  const Vec2 tile = OptionTiles[0]->object->Size();
  float total = -boxGap;
  for (const Ref<SortingBox>& box : AnswerTiles) {
    const float spaces = std::clamp<float>(estimated(*box), fewest, box->MaxTiles());
    const Edges& margin = box->Content().Margin();
    Vec2 size = box->object->Size();
    if (grows) size.y = (tile.y + tileGap) * spaces + margin.top + margin.bottom;
    else size.x = (tile.x + tileGap) * spaces + margin.left + margin.right;
    box->Resize(size);
    total += (grows ? size.y : size.x) + boxGap;
  }

  // If one box has most of the tiles, there may not be enough room, so scale the boxes down.
  const float room = grows ? Height() : object->Width();
  Boxes().SetScale(std::min(1.f, room / total));
  if (grows) Boxes().SetHeight(std::max(room, total));
  else Boxes().SetWidth(std::max(room, total));
  LayoutNow(Boxes());
}

// --- Sorting

Ref<CFSortingTile> CLSorting::SelectedTile() const {
  auto found = std::ranges::find_if(OptionTiles, [](const Ref<CFSortingTile>& tile) { return tile->selected; });
  return found == OptionTiles.end() ? nullptr : *found;
}

int CLSorting::GetClosestAnswerTile(const CFSortingTile& tile) const {
  auto boundsOf = [](const Component& part) { return part.object->Get<Area>()->Bounds(); };
  const Rect own = boundsOf(tile);
  std::vector<Ref<SortingBox>> touched = AnswerTiles;
  std::erase_if(touched, [&](const Ref<SortingBox>& box) { return !boundsOf(*box).Overlaps(own); });
  if (touched.empty()) return sortTileToNone;
  auto closest = std::ranges::min(touched, {}, [&](const Ref<SortingBox>& box) {
    const Rect bounds = boundsOf(*box);
    const Vec2 middle = own.Centre();
    return Distance(middle, {std::clamp(middle.x, bounds.Left(), bounds.Right()),
                             std::clamp(middle.y, bounds.Bottom(), bounds.Top())});
  });
  return closest->index;
}

void CLSorting::SortTile(CFSortingTile& tile, int category) {
  tile.SetSelected(false);
  Ref<SortingBox> box = category == sortTileToNone ? nullptr : AnswerTiles[category];
  if (box && (IsLayoutHorizontal() || box->TileCount() < box->MaxTiles())) tile.MoveInto(*box);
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
  if (!std::ranges::all_of(OptionTiles, [](const auto& tile) { return tile->IsSorted(); }))
    return Page().MarkAsIncomplete();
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
    tile->SetSelectedState();
  }
  ResizeBoxes();
}
