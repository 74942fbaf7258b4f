#include "questionstyles/sorting/QSSorting.h"

#include <cmath>
#include <stdexcept>

#include "core/Util.h"
#include "core/colours/BrandColor.h"
#include "core/helpers/CollectionExtensions.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "core/helpers/StringExtensions.h"
#include "engine/drawing/graphics/Effects.h"
#include "engine/drawing/graphics/UIRoundedRect.h"
#include "engine/input/Pointer.h"
#include "engine/ui/Layout.h"
#include "engine/values/Log.h"
#include "localisation/Terms.h"
#include "questionstyles/parts/Entries.h"

namespace Sorting {

// Words are wide, so English and spelling use tall boxes with the tiles in between.
static bool HasUprightBoxes(int productId) { return productId == Constants::ENGLISH || productId == Constants::SPELL; }

static QuestionTheme Theme(const Question&) {
  if (!BuildSettings::IsCurrentProduct(Constants::SPELL)) return {};
  return ThemeWithQuestionText(Terms::questionSorting());
}

// Returns both categories in the form "Even{blue}|2,4".
static std::array<std::string, 2> CategoriesOf(const Question& question) {
  const std::vector<std::string> parts = Chars::Split(question.a, "|");
  const bool hasBothCategories = parts.size() == 4;
  if (!hasBothCategories) return {question.a, question.b};
  return {parts[0] + "|" + parts[1], parts[2] + "|" + parts[3]};
}

// Returns "2" and "4" for "Even{blue}|2,4".
static std::vector<std::string> ValuesOf(const std::string& category, int64_t questionId) {
  const std::string valueList = Pattern(R"(.*\|)").Replace(category, "");
  const std::vector<std::string> values = SplitList(valueList, ",");
  const bool hasEmptyValue = values.size() < Chars::Split(valueList, ",").size();
  if (hasEmptyValue) Log::Warning("Question {}: an empty value is left out", questionId);
  return values;
}

// Matches a colour in single or double braces. Braces with a "/" are a fraction instead.
constexpr char colourGroup[] = R"(\{+([^/{}]*)\}+)";

static Color ColourOf(const std::string& category) {
  using namespace BrandColor;
  static const std::map<std::string, Color> colours = {
      {"aqua", LightBlue}, {"black", Black},
      {"green", Green},    {"grey", SetSaturation(Grey, 0.6f)},
      {"orange", Orange},  {"pink", SetSaturation(Red, 0.6f)},
      {"red", Red},        {"turquoise", SetSaturation(DarkBlue, 0.6f)},
      {"yellow", Yellow}};
  const std::vector<Pattern::Match> groups = Pattern(colourGroup).FindAll(category);
  const std::string name = groups.empty() ? "" : Culture::Invariant().Lower(groups.back()[1]);
  const auto found = colours.find(name);
  return found == colours.end() ? GetBackgroundColor() : found->second;  // the default is also used for "blue"
}

// Pictures would be tiny on the flat tiles for words, so their tiles are as high as a full box allows.
static Vec2 PictureTileSize(size_t tilesInABox) {
  constexpr float width = 264, boxHeight = 480, gap = 8;
  const float height = std::clamp(boxHeight / tilesInABox - gap, 116.f, 220.f);
  return {width, height};
}

// Shrinks an area until all its children fit into it.
static void ShrinkToFitChildren(SceneObject& area) {
  float scale = 1;
  for (const Ref<SceneObject>& child : area.Children()) {
    // The area and its children are centred, so it needs the same room on both sides.
    const float width = 2 * std::abs(child->LocalPosition().x) + child->Width();
    const float height = 2 * std::abs(child->LocalPosition().y) + child->Height();
    scale = std::min({scale, area.Width() / width, area.Height() / height});
  }
  area.SetScale(scale);
}

}  // namespace Sorting

QUESTION_STYLE(QSSorting, {.code = "sorting", .theme = Sorting::Theme, .layoutFor = [](int productId) {
                             return Sorting::HasUprightBoxes(productId) ? "QSSortingEnglish" : nullptr;
                           }})

void QSSorting::LoadQuestion(const Question& question) {
  borderColor = BrandColor::SetSaturation(BrandColor::GetBackgroundColor(), 0.4f);
  ListenToPointer(*raycastImage, PointerKind::Click, this, [this](const PointerEvent&) { ResetSelectedTile(); });

  const std::array<std::string, 2> categories = Sorting::CategoriesOf(question);
  std::vector<std::string> allValues;
  for (size_t i = 0; i < categories.size(); ++i) {
    tileValues[i] = Sorting::ValuesOf(categories[i], question.id);
    std::ranges::copy(tileValues[i], std::back_inserter(allValues));
    AddBox(int(i), categories[i]);
  }
  if (tileValues[0].empty() || tileValues[1].empty()) throw std::invalid_argument("a category has no values");

  MakeTiles(allValues);
  Util::SetFontSizeToSmallestInChildren(*spaceFields);
}

void QSSorting::AddBox(int index, const std::string& category) {
  const std::string heading = Pattern(R"(\|.*)").Replace(category, "");  // "Even{blue}" in "Even{blue}|2,4"
  const std::string caption = Pattern(Sorting::colourGroup).Replace(heading, "");
  const Color colour = Sorting::ColourOf(category);

  const Ref<SortingZone> box = Duplicate(spaceObject, spaceFields.Get());
  box->object->name = "box" + std::to_string(index + 1);
  LoadContent(*box->caption, caption);
  box->object->Get<Graphic>()->SetColor(colour);
  box->topFill->SetColor(colour);
  ListenToPointer(*box->object, PointerKind::Click, this, [this, index](const PointerEvent&) { SetSpace(index); });
  spaces.push_back(box->object);
}

size_t QSSorting::TilesInFullBox() const { return std::max(tileValues[0].size(), tileValues[1].size()); }

void QSSorting::MakeTiles(std::vector<std::string> values) {
  SceneObject& area = *tileFields->object;
  for (size_t i = 0; i < values.size(); ++i) {
    const Ref<SceneObject> tile = Duplicate(*tileObject, &area);
    tile->name = "tile" + std::to_string(i + 1);
  }

  SetUpGrid(values);
  Sorting::ShrinkToFitChildren(area);
  Shuffle(values);
  for (size_t i = 0; i < values.size(); ++i) SetUpTile(*area.Child(i), values[i]);
  Util::SetFontSizeToSmallestInChildren(area);
}

void QSSorting::SetUpGrid(const std::vector<std::string>& values) {
  // Maths has two rows. In times tables, a row has as many tiles as fit, and the other layout has two columns.
  const int columnsForTwoRows = int(values.size() + 1) / 2;
  if (BuildSettings::IsCurrentProduct(Constants::MATHS)) tileFields->SetColumns(columnsForTwoRows);
  const bool arePictures = std::ranges::all_of(values, [](const std::string& value) { return value.starts_with('#'); });
  if (arePictures && Sorting::HasUprightBoxes(BuildSettings::Instance->productId))
    tileFields->SetCellSize(Sorting::PictureTileSize(TilesInFullBox()));
  LayoutNow(*object);
  tileFields->SetEnabled(false);  // otherwise, the grid would undo the child's moves
}

void QSSorting::SetUpTile(SceneObject& tileObject, const std::string& value) {
  const bool isPicture = value.contains('#');
  const bool hasFraction = Pattern(Constants::fractionRegex).IsFoundIn(value);
  const bool hasFormula = Culture::Invariant().Lower(value).contains(Constants::latexSpecifier);
  // Pictures, fractions and formulas are only recognised if their characters stay the same.
  const bool isPlainText = !isPicture && !hasFraction && !hasFormula;
  LoadContent(*tileObject.Find("Content"), isPlainText ? ReplaceLineBreakingCharacters(value) : value);
  tileObject.GetInDirectChild<UIRoundedRect>()->SetColor(borderColor);

  const Ref<DragTile> tile = AddZoneTile(tileObject, value);
  tile->onBeginDrag = {this, [this] { ResetSelectedTile(); }};
  tile->onTap = {this, [this, tile] { TileClicked(tile); }};
  PaintTile(tileObject, /*selected=*/false);
}

std::string QSSorting::ReplaceLineBreakingCharacters(const std::string& input) {
  // The range from "+" to "×" has all digits and unaccented letters, and most signs, so nearly every space becomes
  // non-breaking. The long minus sign is outside it.
  static const Pattern spacesAroundCharacter(R"(\s*[+-×−]\s*)");
  auto makeSpacesNonBreaking = [](const Pattern::Match& match) { return Chars::ReplaceAll(match.text, " ", "\u00A0"); };
  const std::string joined = spacesAroundCharacter.Replace(input, makeSpacesNonBreaking);
  return Chars::ReplaceAll(joined, "-", "\u2011");
}

// --- The boxes

bool QSSorting::HasRoomIn(int zone) const { return TilesIn(zone).size() < TilesInFullBox(); }

// If a tile is dropped very near its home, the child was only tapping it, or putting it back. So it goes home, even if
// it touches one of the boxes, which are close.
int QSSorting::SpaceUnder(const DragTile& tile) const {
  const Vec2 home = tile.object->Parent()->LocalToCanvas().Point(*tile.home);
  const bool isNearHome = Distance(tile.object->Position(), home) < PointerEvent::maxTapSlide;
  if (isNearHome) return -1;
  return ZoneStyle::SpaceUnder(tile);
}

Vec2 QSSorting::OffsetInZone(int rank, int count, Vec2 room, Vec2 tileSize) const {
  if (Sorting::HasUprightBoxes(BuildSettings::Instance->productId))
    return {0, OffsetInZoneAlongAxis(rank, count, room.y, tileSize.y)};
  return ZoneStyle::OffsetInZone(rank, count, room, tileSize);
}

void QSSorting::CheckAnswer() {
  if (!AreAllTilesPlaced()) return;
  auto isWrong = [this](const Ref<DragTile>& tile) {
    return !std::ranges::count(tileValues[tile->index], tile->value);
  };
  const std::vector<Ref<DragTile>> wrongTiles = ListQuery::Where(tiles, isWrong);
  MarkAnswer(wrongTiles.empty());
  if (!ShouldShowMistake()) return;

  for (const Ref<DragTile>& tile : wrongTiles) tile->MoveToPosition(-1);
  hasGaps = true;
}

// Closes the gaps in the boxes once all wrong tiles are back at home.
void QSSorting::OnTileLanded(DragTile&) {
  const bool isAnyFlying = std::ranges::any_of(tiles, [](const Ref<DragTile>& tile) { return tile->IsFlying(); });
  if (!hasGaps || isAnyFlying) return;
  hasGaps = false;
  UpdateTiles();
}

// --- Tapping

void QSSorting::TileClicked(const Ref<DragTile>& tile) {
  if (selectedTile == tile) return SetSelected(tile, false);
  const bool isInOtherBox = selectedTile && !tile->IsAtHome() && tile->index != selectedTile->index;
  if (isInOtherBox) return SetSpace(tile->index);  // the child is tapping the box, which this tile covers
  if (selectedTile) SetSelected(selectedTile, false);

  tile->object->SetAsLastSibling();
  if (!tile->IsAtHome()) UpdateTiles();  // the tiles in a box are in drawing order, which has just changed
  SetSelected(tile, true);
  Input::IgnoreSecondTap();  // a double tap would deselect the tile again
}

void QSSorting::SetSpace(int space) {
  if (!selectedTile || !HasRoomIn(space)) return;
  selectedTile->index = space;
  SetSelected(selectedTile, false);
  UpdateTiles();
  CheckAnswer();
}

void QSSorting::ResetSelectedTile() {
  if (!selectedTile) return;
  selectedTile->index = -1;
  SetSelected(selectedTile, false);
  UpdateTiles();
}

void QSSorting::SetSelected(const Ref<DragTile>& tile, bool selected) {
  PaintTile(*tile->object, selected);
  selectedTile = selected ? tile : Ref<DragTile>();
}

void QSSorting::PaintTile(SceneObject& tile, bool selected) const {
  constexpr Color tileSelectedBorderColor = Color::Hex(0x0085FD);
  tile.GetInSubtree<Shadow>()->SetEnabled(!selected);
  tile.Find("Cover")->Get<Graphic>()->SetColor(selected ? tileSelectedBorderColor : borderColor);
}
