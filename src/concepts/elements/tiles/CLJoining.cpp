#include "concepts/elements/tiles/CLJoining.h"

#include "concepts/scrolling/Kinds.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "core/colours/BrandColor.h"
#include "engine/ui/Layout.h"
#include "engine/values/Random.h"

COMPONENT(CLJoining)
LAYOUT_KIND("joining", "concepts/CLJoining")

SceneObject& CLJoining::Container(bool ofGroup1) const {
  return *(IsLayoutHorizontal() ? (ofGroup1 ? leftColumn : rightColumn) : (ofGroup1 ? topRow : bottomRow))->object;
}

void CLJoining::SetUpFrames() {
  SetHeight(record.height);
  columns->object->SetActive(IsLayoutHorizontal());
  rows->object->SetActive(!IsLayoutHorizontal());
  for (bool isGroup1 : {true, false}) {
    for (const Ref<CFJoining>& tile : Container(isGroup1).GetAllInSubtree<CFJoining>(true)) {
      tile->object->SetActive(tile->object->SiblingIndex() < NumberOfPairs());
      if (!tile->object->ActiveSelf()) continue;
      tile->isInGroup1 = isGroup1;
      if (isGroup1) tile->connectingLine = Instantiate<Line>(lineTemplate, lines.Get());
      (isGroup1 ? TilesGroup1 : TilesGroup2).push_back(tile);
      frames.push_back(tile);
    }
  }
  dragLine = Instantiate<Line>(lineTemplate, lines.Get());
  if (!IsLayoutHorizontal()) SizeTilesInRows();
}

void CLJoining::SizeTilesInRows() {
  const bool isWide = NumberOfPairs() < 4;
  rows->SetGap(isWide ? 85 : 60);
  for (const Ref<LinearGroup>& row : {topRow, bottomRow}) row->SetGap(isWide ? 90 : 50);
  for (const Ref<Frame>& tile : frames) tile->object->SetSize(isWide ? Vec2(270, 210) : Vec2(200, 166));
}

void CLJoining::SetUpProperties() {
  UpdateBorderColors();
  for (const Ref<CFJoining>& tile : TilesGroup1)
    tile->targetTile = FindTile(tile->record.targetRow, tile->record.target);
  if (record.shuffled) ShuffleFrames();
  if (IsLayoutHorizontal()) SetFrameSizes();
  LayoutNow(*object);
  for (const Ref<CFJoining>& tile : object->GetAllInSubtree<CFJoining>()) tile->SetUp();
  for (const Ref<CFJoining>& tile : TilesGroup1) {
    Ref<CFJoining> given = FindTile(tile->record.targetRow, tile->record.attachedTo);
    if (given && !given->isInGroup1) AttachTiles(*tile, *given);
  }
  ApplyStartingState();
}

// Some pairs in the record may be solved already, and one tile may already be selected.
void CLJoining::ApplyStartingState() {
  for (const Ref<CFJoining>& tile : TilesGroup1) {
    if (!tile->record.correct || !tile->attachedToTile || tile->attachedToTile != tile->targetTile) continue;
    tile->MarkTileAsCorrect();
    tile->attachedToTile->MarkTileAsCorrect();
  }
  for (const Tiles* tiles : {&TilesGroup1, &TilesGroup2}) {
    for (const Ref<CFJoining>& tile : *tiles) {
      if (tile->record.selected && !tile->attachedToTile && !currentSelection) tile->SelectTile();
    }
  }
}

Ref<CFJoining> CLJoining::FindTile(const std::string& side, const std::string& key) const {
  const bool isFirst = side == (IsLayoutHorizontal() ? "Left" : "Top");
  if (!isFirst && side != (IsLayoutHorizontal() ? "Right" : "Bottom")) return {};
  for (const Ref<CFJoining>& tile : isFirst ? TilesGroup1 : TilesGroup2) {
    if (tile->Key() == key) return tile;
  }
  return {};
}

void CLJoining::UpdateBorderColors() {
  using namespace BrandColor;
  std::vector<std::pair<Color, Color>> palette = {{JoiningBorderOrange, JoiningFillOrange},
                                                  {JoiningBorderYellow, JoiningFillYellow},
                                                  {JoiningBorderLightBlue, JoiningFillLightBlue},
                                                  {JoiningBorderMagenta, JoiningFillMagenta},
                                                  {JoiningBorderViolet, JoiningFillViolet}};
  if (!IsLayoutHorizontal()) {
    palette.clear();
    for (Color color : {LightBlue, Yellow, Purple, Orange}) palette.emplace_back(color, SetSaturation(color, 0.4f));
  }
  Random::Shuffle(palette);
  const Color blueFill = IsLayoutHorizontal() ? Color(JoiningFillBlue) : SetSaturation(JoiningBorderBlue, 0.4f);
  auto paint = [](CFJoining& tile, std::pair<Color, Color> colors) {
    std::tie(tile.BorderColor, tile.FillColor) = colors;
    tile.SetSelectedState();
  };
  for (size_t i = 0; i < TilesGroup1.size(); i++) {
    paint(*TilesGroup1[i], palette[i]);
    paint(*TilesGroup2[i], {JoiningBorderBlue, blueFill});
  }
}

void CLJoining::ShuffleFrames() {
  Tiles first = TilesGroup1, second = TilesGroup2;
  Random::Shuffle(first);
  Random::Shuffle(second);
  auto partner = [](const Ref<CFJoining>& tile) { return tile->targetTile; };
  // If the right partners were opposite each other, the answer would be too obvious.
  if (std::ranges::equal(first, second, {}, partner)) std::ranges::reverse(second);
  for (const Tiles& tiles : {first, second}) {
    for (const Ref<CFJoining>& tile : tiles) tile->object->SetAsLastSibling();
  }
}

void CLJoining::SetFrameSizes() {
  constexpr Vec2 smallest(72, 100), largest(545, 184), padding(TaskTile::contentPadding, TaskTile::contentPadding);
  constexpr float maxGap = 320, tileGap = 16;
  auto wanted = [&](const CFJoining& tile) {
    return record.scaleTiles ? tile.GetSizeOfLargestElement(smallest) + padding : largest;
  };
  float left = 0, right = 0, height = 0;
  const Tiles all = object->GetAllInSubtree<CFJoining>();
  for (const Ref<CFJoining>& tile : all) {
    float& column = tile->isInGroup1 ? left : right;
    column = std::max(column, wanted(*tile).x);
    height = std::max(height, wanted(*tile).y);
  }
  if (record.scaleBothColumnsEqually) left = right = std::max(left, right);
  leftColumn->object->SetWidth(left);
  rightColumn->object->SetWidth(right);
  columns->SetGap(std::min(maxGap, object->Width() - left - right));
  for (const Ref<CFJoining>& tile : all) {
    bool fillsColumn = record.scaleBothColumnsEqually ||
                       (tile->isInGroup1 ? record.scaleLeftColumnEqually : record.scaleRightColumnEqually);
    tile->Resize({fillsColumn ? (tile->isInGroup1 ? left : right) : wanted(*tile).x, height});
  }
  SetHeight(std::max(Height(), NumberOfPairs() * (height + tileGap)));
}

// --- Joining

void CLJoining::DrawLine(Line& line, const CFJoining& from, Vec2 canvasEnd) {
  line.SetPoints({from.lineSource->object->ConvertPointTo(*line.object, {}), line.object->CanvasToLocal(canvasEnd)});
  line.SetColor(from.BorderColor);
  line.object->SetActive(true);
}

void CLJoining::AttachTiles(CFJoining& one, CFJoining& other) {
  DetachTiles(one);
  DetachTiles(other);
  one.attachedToTile = &other;
  other.attachedToTile = &one;
  one.DeselectTile();
  other.DeselectTile();
  currentSelection = nullptr;
  CFJoining& first = one.isInGroup1 ? one : other;
  DrawLine(*first.connectingLine, first, first.attachedToTile->lineSource->object->Position());
}

void CLJoining::DetachTiles(CFJoining& tile) {
  Ref<CFJoining> partner = tile.attachedToTile;
  if (!partner) return;
  if (IsLayoutHorizontal()) {
    tile.DeselectTile();
    partner->DeselectTile();
  }
  (tile.isInGroup1 ? tile : *partner).connectingLine->object->SetActive(false);
  tile.attachedToTile = partner->attachedToTile = nullptr;
}

Ref<CFJoining> CLJoining::NearestPartner(const CFJoining& forTile, Vec2 canvasPosition) const {
  Tiles open = Container(!forTile.isInGroup1).GetAllInSubtree<CFJoining>();
  std::erase_if(open, [](const Ref<CFJoining>& tile) { return tile->correct; });
  if (open.empty()) return {};
  return std::ranges::min(open, {}, [&](const Ref<CFJoining>& tile) {
    Vec2 way = tile->object->Position() - canvasPosition;
    return std::abs(IsLayoutHorizontal() ? way.y : way.x);
  });
}

void CLJoining::Grade() {
  if (std::ranges::any_of(TilesGroup1, [](const Ref<CFJoining>& tile) { return !tile->attachedToTile; }))
    return Page().MarkAsIncomplete();
  int count = 0;
  for (const Ref<CFJoining>& tile : TilesGroup1) {
    const bool isCorrect = tile->attachedToTile == tile->targetTile;
    count += isCorrect;
    for (const Ref<CFJoining>& end : {tile, tile->attachedToTile}) {
      if (isCorrect) end->MarkTileAsCorrect();
      else end->MarkTileAsIncorrect();
    }
  }
  if (count == NumberOfPairs()) Page().MarkCorrect(*this);
  else Page().MarkIncorrect(*this);
}

void CLJoining::Reset() {
  currentSelection = nullptr;
  for (const Ref<CFJoining>& tile : object->GetAllInSubtree<CFJoining>()) {
    if (tile->correct) continue;
    DetachTiles(*tile);
    tile->DeselectTile();
    tile->SetMarksVisible(false, false);
  }
}
