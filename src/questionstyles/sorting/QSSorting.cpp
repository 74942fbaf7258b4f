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
#include "engine/ui/Groups.h"
#include "engine/ui/Layout.h"
#include "engine/values/Log.h"
#include "localisation/Terms.h"
#include "questionstyles/pieces/Entries.h"
#include "questionstyles/sorting/Spread.h"

namespace Sorting {

// Words are wide, so English and spelling use tall boxes with the tiles in between.
static bool HasUprightBoxes(int productId) { return productId % 2 == 0; }

static QuestionTheme Theme(const Question&) {
  return BuildSettings::IsCurrentProduct(Constants::SPELL) ? ThemeWithQuestionText(Terms::questionSorting())
                                                           : QuestionTheme();
}

static std::array<std::string, 2> CategoriesOf(const Question& question) {
  const std::vector<std::string> pieces = Chars::Split(question.a, "|");
  if (pieces.size() != 4) return {question.a, question.b};
  return {pieces[0] + "|" + pieces[1], pieces[2] + "|" + pieces[3]};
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
  const auto found = colours.find(groups.empty() ? "" : Culture::Invariant().Lower(groups.back()[1]));
  return found == colours.end() ? GetBackgroundColor() : found->second;  // the default is also used for "blue"
}

// Pictures would be tiny on the flat tiles for words, so their tiles are as high as a full box allows.
static Vec2 PictureTileSize(size_t tilesInABox) { return {264, std::clamp(480.f / tilesInABox - 8, 116.f, 220.f)}; }

// Shrinks an area until all its children fit into it.
static void ShrinkToFitChildren(SceneObject& area) {
  float scale = 1;
  for (const Ref<SceneObject>& child : area.Children())
    scale = std::min({scale, area.Width() / (2 * std::abs(child->LocalPosition().x) + child->Width()),
                      area.Height() / (2 * std::abs(child->LocalPosition().y) + child->Height())});
  area.SetScale(scale);
}

}  // namespace Sorting

QUESTION_STYLE(QSSorting, {.code = "sorting", .theme = Sorting::Theme, .layoutFor = [](int productId) {
                             return Sorting::HasUprightBoxes(productId) ? "QSSortingEnglish" : nullptr;
                           }})

void QSSorting::LoadQuestion(const Question& question) {
  borderColor = BrandColor::SetSaturation(BrandColor::GetBackgroundColor(), 0.4f);
  ListenToPointer(*raycastImage, PointerKind::Click, this, [this](const PointerEvent&) { ResetSelectedTile(); });

  std::vector<std::string> answerFields;
  for (int i = 0; const std::string& category : Sorting::CategoriesOf(question)) {
    const std::string values = Pattern(R"(.*\|)").Replace(category, "");
    tileValues[i] = SplitList(values, ",");
    if (tileValues[i].size() < Chars::Split(values, ",").size())
      Log::Warning("Question {}: an empty value is left out", question.id);
    std::ranges::copy(tileValues[i], std::back_inserter(answerFields));
    AddBox(i++, category);
  }
  if (tileValues[0].empty() || tileValues[1].empty()) throw std::invalid_argument("a category has no values");
  MakeTiles(answerFields);
  Util::SetFontSizeToSmallestInChildren(*object->Find("Layout/Spaces"));
}

void QSSorting::AddBox(int index, const std::string& category) {
  Ref<SceneObject> box = Duplicate(*spaceObject, object->Find("Layout/Spaces").Get());
  box->name = "box" + std::to_string(index + 1);
  LoadContent(*box->Find("TopFill/Caption"),
              Pattern(Sorting::colourGroup).Replace(Pattern(R"(\|.*)").Replace(category, ""), ""));
  for (const Ref<SceneObject>& part : {box, box->Find("TopFill")})
    part->Get<Graphic>()->SetColor(Sorting::ColourOf(category));
  ListenToPointer(*box, PointerKind::Click, this, [this, index](const PointerEvent&) { SetSpace(index); });
  spaces.push_back(box);
}

void QSSorting::MakeTiles(std::vector<std::string> values) {
  Ref<SceneObject> area = object->Find("Layout/Tiles");
  for (size_t i = 0; i < values.size(); ++i) Duplicate(*tileObject, area.Get())->name = "tile" + std::to_string(i + 1);
  if (BuildSettings::IsCurrentProduct(Constants::MATHS)) area->Get<Grid>()->SetColumns(int(values.size() + 1) / 2);
  const bool arePictures = std::ranges::all_of(values, [](const std::string& value) { return value.starts_with('#'); });
  if (arePictures && Sorting::HasUprightBoxes(BuildSettings::Instance->productId))
    area->Get<Grid>()->SetCellSize(Sorting::PictureTileSize(std::max(tileValues[0].size(), tileValues[1].size())));
  LayoutNow(*object);
  area->Get<Grid>()->SetEnabled(false);  // otherwise, the grid would undo the child's moves
  Sorting::ShrinkToFitChildren(*area);

  Shuffle(values);
  for (size_t i = 0; i < values.size(); ++i) SetUpTile(*area->Child(i), values[i]);
  Util::SetFontSizeToSmallestInChildren(*area);
}

void QSSorting::SetUpTile(SceneObject& tileObject, const std::string& value) {
  const bool isPlainText = !value.contains('#') && !Pattern(Constants::fractionRegex).IsFoundIn(value) &&
                           !Culture::Invariant().Lower(value).contains(Constants::latexSpecifier);
  LoadContent(*tileObject.Find("Content"), isPlainText ? ReplaceLineBreakingCharacters(value) : value);
  tileObject.GetInDirectChild<UIRoundedRect>()->SetColor(borderColor);

  Ref<DragTile> tile = AddZoneTile(tileObject, value);
  tile->onBeginDrag = {this, [this] { ResetSelectedTile(); }};
  tile->onTap = {this, [this, tile] { TileClicked(tile); }};
  SetSelected(tile, false);
}

std::string QSSorting::ReplaceLineBreakingCharacters(const std::string& input) {
  const std::string joined = Pattern(R"(\s*[+-×=x−]\s*)").Replace(input, [](const Pattern::Match& match) {
    return Chars::ReplaceAll(match.text, " ", "\u00A0");
  });
  return Chars::ReplaceAll(joined, "-", "\u2011");
}

// --- The boxes

bool QSSorting::HasRoomIn(int zone) const {
  return TilesIn(zone).size() < std::max(tileValues[0].size(), tileValues[1].size());
}

// If a tile is dropped very near its home, the child was only tapping it, or putting it back. So it goes home, even if
// it touches one of the boxes, which are close.
int QSSorting::SpaceUnder(const DragTile& tile) const {
  const Vec2 home = tile.object->Parent()->LocalToCanvas().Point(*tile.home);
  return Distance(tile.object->Position(), home) < PointerEvent::maxTapSlide ? -1 : ZoneStyle::SpaceUnder(tile);
}

Vec2 QSSorting::OffsetInZone(int rank, int count, Vec2 room, Vec2 tileSize) const {
  if (Sorting::HasUprightBoxes(BuildSettings::Instance->productId))
    return {0, OffsetInZoneAlongAxis(rank, count, room.y, tileSize.y)};
  return ZoneStyle::OffsetInZone(rank, count, room, tileSize);
}

void QSSorting::CheckAnswer() {
  if (!AreAllTilesPlaced()) return;
  const std::vector<Ref<DragTile>> wrong = ListQuery::Where(
      tiles, [this](const Ref<DragTile>& tile) { return !std::ranges::count(tileValues[tile->index], tile->value); });
  submitStatus = wrong.empty() ? 1 : -1;
  if (wrong.empty() || InAssessment()) return;
  for (const Ref<DragTile>& tile : wrong) tile->MoveToPosition(-1);
  hasGaps = true;
}

void QSSorting::OnTileLanded(DragTile&) {
  if (!hasGaps || ListQuery::Any(tiles, [](const Ref<DragTile>& tile) { return tile->IsFlying(); })) return;
  hasGaps = false;
  UpdateTiles();
}

// --- Tapping

void QSSorting::TileClicked(const Ref<DragTile>& tile) {
  if (selectedTile == tile) return SetSelected(tile, false);
  if (selectedTile && !tile->IsAtHome() && tile->index != selectedTile->index) return SetSpace(tile->index);
  if (selectedTile) SetSelected(selectedTile, false);
  tile->object->SetAsLastSibling();
  if (!tile->IsAtHome()) UpdateTiles();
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
  constexpr Color tileSelectedBorderColor = Color::Hex(0x0085FD);
  tile->object->GetInSubtree<Shadow>()->SetEnabled(!selected);
  tile->object->Find("Cover")->Get<Graphic>()->SetColor(selected ? tileSelectedBorderColor : borderColor);
  selectedTile = selected ? tile : Ref<DragTile>();
}
