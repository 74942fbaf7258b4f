#include "concepts/elements/tiles/CLJoining.h"

#include "concepts/scrolling/Kinds.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "core/colours/BrandColor.h"
#include "engine/ui/Layout.h"
#include "engine/values/Random.h"

COMPONENT(CLJoining)
LAYOUT_KIND("joining", "concepts/CLJoining")

SceneObject& CLJoining::Container(bool ofGroup1) const {
  if (IsLayoutHorizontal()) return *(ofGroup1 ? leftColumn : rightColumn)->object;
  return *(ofGroup1 ? topRow : bottomRow)->object;
}

void CLJoining::SetUpFrames() {
  SetHeight(record.height);
  columns->object->SetActive(IsLayoutHorizontal());
  rows->object->SetActive(!IsLayoutHorizontal());

  for (bool isGroup1 : {true, false}) {
    Tiles& group = isGroup1 ? TilesGroup1 : TilesGroup2;
    for (const Ref<CFJoining>& tile : Container(isGroup1).GetAllInSubtree<CFJoining>(true)) {
      const bool isUsed = tile->object->SiblingIndex() < NumberOfPairs();
      tile->object->SetActive(isUsed);
      if (!isUsed) continue;
      tile->isInGroup1 = isGroup1;
      if (isGroup1) tile->connectingLine = Instantiate<Line>(lineTemplate, lines.Get());
      group.push_back(tile);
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
  LayoutNow(*object);  // the lines need the tiles' final positions

  for (const Ref<CFJoining>& tile : object->GetAllInSubtree<CFJoining>()) tile->SetUp();
  for (const Ref<CFJoining>& tile : TilesGroup1) {
    const Ref<CFJoining> partner = FindTile(tile->record.targetRow, tile->record.attachedTo);
    if (partner && !partner->isInGroup1) AttachTiles(*tile, *partner);
  }
  ApplyStartingState();
}

// Some pairs in the record may be solved already, and one tile may already be selected.
void CLJoining::ApplyStartingState() {
  for (const Ref<CFJoining>& tile : TilesGroup1) {
    const bool hasRightPartner = tile->attachedToTile && tile->attachedToTile == tile->targetTile;
    if (!tile->record.correct || !hasRightPartner) continue;
    tile->MarkTileAsCorrect();
    tile->attachedToTile->MarkTileAsCorrect();
  }
  for (const Tiles* group : {&TilesGroup1, &TilesGroup2}) {
    for (const Ref<CFJoining>& tile : *group) {
      const bool isSelected = tile->record.selected && !tile->attachedToTile;
      if (isSelected && !currentSelection) tile->SelectTile();
    }
  }
}

// Returns null if there is no such side in this form.
const CLJoining::Tiles* CLJoining::GroupNamed(const std::string& side) const {
  if (side == (IsLayoutHorizontal() ? "Left" : "Top")) return &TilesGroup1;
  if (side == (IsLayoutHorizontal() ? "Right" : "Bottom")) return &TilesGroup2;
  return nullptr;
}

Ref<CFJoining> CLJoining::FindTile(const std::string& side, const std::string& key) const {
  const Tiles* group = GroupNamed(side);
  if (!group) return {};
  for (const Ref<CFJoining>& tile : *group) {
    if (tile->Key() == key) return tile;
  }
  return {};
}

struct JoiningColors {
  Color border, fill;
};

static JoiningColors WithPaleFill(Color border) { return {border, BrandColor::SetSaturation(border, 0.4f)}; }

// In the horizontal form, each border has a fill of its own. In the vertical form, the fill is a paler tone of the
// border.
static std::vector<JoiningColors> ColorsOfGroup1(bool isHorizontal) {
  using namespace BrandColor;
  if (isHorizontal) {
    return {{JoiningBorderOrange, JoiningFillOrange},
            {JoiningBorderYellow, JoiningFillYellow},
            {JoiningBorderLightBlue, JoiningFillLightBlue},
            {JoiningBorderMagenta, JoiningFillMagenta},
            {JoiningBorderViolet, JoiningFillViolet}};
  }
  return {WithPaleFill(LightBlue), WithPaleFill(Yellow), WithPaleFill(Purple), WithPaleFill(Orange)};
}
static JoiningColors ColorsOfGroup2(bool isHorizontal) {
  using namespace BrandColor;
  if (isHorizontal) return {JoiningBorderBlue, JoiningFillBlue};
  return WithPaleFill(JoiningBorderBlue);
}

static void SetTileColors(CFJoining& tile, const JoiningColors& colors) {
  tile.BorderColor = colors.border;
  tile.FillColor = colors.fill;
  tile.SetSelectedState();
}

// Gives each tile in group 1 a colour of its own, and makes all tiles in group 2 blue.
void CLJoining::UpdateBorderColors() {
  std::vector<JoiningColors> palette = ColorsOfGroup1(IsLayoutHorizontal());
  Random::Shuffle(palette);
  for (size_t i = 0; i < TilesGroup1.size(); i++) SetTileColors(*TilesGroup1[i], palette[i]);

  const JoiningColors blue = ColorsOfGroup2(IsLayoutHorizontal());
  for (const Ref<CFJoining>& tile : TilesGroup2) SetTileColors(*tile, blue);
}

void CLJoining::ShuffleFrames() {
  Tiles first = TilesGroup1;
  Tiles second = TilesGroup2;
  Random::Shuffle(first);
  Random::Shuffle(second);
  // If the right partners were opposite each other, the answer would be too obvious.
  auto partner = [](const Ref<CFJoining>& tile) { return tile->targetTile; };
  const bool areAllOpposite = std::ranges::equal(first, second, {}, partner);
  if (areAllOpposite) std::ranges::reverse(second);

  for (const Tiles& tiles : {first, second}) {
    for (const Ref<CFJoining>& tile : tiles) tile->object->SetAsLastSibling();
  }
}

void CLJoining::SetFrameSizes() {
  constexpr float maxGap = 320, tileGap = 16;
  const auto [leftWidth, rightWidth, tileHeight] = MeasureColumns();
  leftColumn->object->SetWidth(leftWidth);
  rightColumn->object->SetWidth(rightWidth);
  columns->SetGap(std::min(maxGap, object->Width() - leftWidth - rightWidth));

  for (const Ref<CFJoining>& tile : object->GetAllInSubtree<CFJoining>()) {
    const float columnWidth = tile->isInGroup1 ? leftWidth : rightWidth;
    const bool isColumnEqual = tile->isInGroup1 ? record.scaleLeftColumnEqually : record.scaleRightColumnEqually;
    const bool fillsColumn = record.scaleBothColumnsEqually || isColumnEqual;
    tile->Resize({fillsColumn ? columnWidth : WantedSizeOf(*tile).x, tileHeight});
  }
  SetHeight(std::max(Height(), NumberOfPairs() * (tileHeight + tileGap)));
}

Vec2 CLJoining::WantedSizeOf(const CFJoining& tile) const {
  constexpr Vec2 smallest(72, 100), largest(545, 184), padding(TaskTile::contentPadding, TaskTile::contentPadding);
  return record.scaleTiles ? tile.GetSizeOfLargestElement(smallest) + padding : largest;
}

// Each column is as wide as its widest tile, and all tiles are as tall as the tallest.
CLJoining::ColumnSizes CLJoining::MeasureColumns() const {
  ColumnSizes sizes;
  for (const Ref<CFJoining>& tile : object->GetAllInSubtree<CFJoining>()) {
    const Vec2 wanted = WantedSizeOf(*tile);
    float& columnWidth = tile->isInGroup1 ? sizes.leftWidth : sizes.rightWidth;
    columnWidth = std::max(columnWidth, wanted.x);
    sizes.tileHeight = std::max(sizes.tileHeight, wanted.y);
  }
  if (record.scaleBothColumnsEqually) {
    sizes.leftWidth = std::max(sizes.leftWidth, sizes.rightWidth);
    sizes.rightWidth = sizes.leftWidth;
  }
  return sizes;
}

// --- Joining

void CLJoining::DrawLine(Line& line, const CFJoining& from, Vec2 canvasEnd) {
  line.SetPoints({from.lineSource->object->ConvertPointTo(*line.object, {}), line.object->CanvasToLocal(canvasEnd)});
  line.SetColor(from.BorderColor);
  line.object->SetActive(true);
}

void CLJoining::AttachTiles(CFJoining& tile, CFJoining& partner) {
  DetachTiles(tile);
  DetachTiles(partner);
  tile.attachedToTile = &partner;
  partner.attachedToTile = &tile;
  tile.DeselectTile();
  partner.DeselectTile();
  currentSelection = nullptr;

  const CFJoining& first = tile.isInGroup1 ? tile : partner;  // has the line
  const CFJoining& second = *first.attachedToTile;
  DrawLine(*first.connectingLine, first, second.lineSource->object->Position());
}

void CLJoining::DetachTiles(CFJoining& tile) {
  const Ref<CFJoining> partner = tile.attachedToTile;
  if (!partner) return;
  const CFJoining& first = tile.isInGroup1 ? tile : *partner;  // has the line
  first.connectingLine->object->SetActive(false);
  tile.attachedToTile = nullptr;
  partner->attachedToTile = nullptr;

  // This must come last, because a tile with a partner would still look joined.
  tile.DeselectTile();
  partner->DeselectTile();
}

Ref<CFJoining> CLJoining::NearestPartner(const CFJoining& forTile, Vec2 canvasPosition) const {
  Tiles candidates = Container(!forTile.isInGroup1).GetAllInSubtree<CFJoining>();
  std::erase_if(candidates, [](const Ref<CFJoining>& tile) { return tile->correct; });
  if (candidates.empty()) return {};
  return std::ranges::min(candidates, {}, [&](const Ref<CFJoining>& tile) {
    const Vec2 offset = tile->object->Position() - canvasPosition;
    return std::abs(IsLayoutHorizontal() ? offset.y : offset.x);
  });
}

void CLJoining::Grade() {
  const bool isIncomplete =
      std::ranges::any_of(TilesGroup1, [](const Ref<CFJoining>& tile) { return !tile->attachedToTile; });
  if (isIncomplete) return Page().MarkAsIncomplete();

  int correctCount = 0;
  for (const Ref<CFJoining>& tile : TilesGroup1) {
    const Ref<CFJoining> partner = tile->attachedToTile;
    if (partner == tile->targetTile) {
      correctCount++;
      tile->MarkTileAsCorrect();
      partner->MarkTileAsCorrect();
    } else {
      tile->MarkTileAsIncorrect();
      partner->MarkTileAsIncorrect();
    }
  }
  if (correctCount == NumberOfPairs()) Page().MarkCorrect(*this);
  else Page().MarkIncorrect(*this);
}

void CLJoining::Reset() {
  currentSelection = nullptr;
  for (const Ref<CFJoining>& tile : object->GetAllInSubtree<CFJoining>()) {
    if (tile->correct) continue;
    DetachTiles(*tile);
    tile->DeselectTile();
    tile->SetMarksVisible(/*tick=*/false, /*cross=*/false);
  }
}
