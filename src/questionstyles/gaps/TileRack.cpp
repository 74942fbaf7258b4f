#include "questionstyles/gaps/TileRack.h"

#include <algorithm>
#include <cmath>

#include "core/colours/Palette.h"
#include "core/helpers/CollectionExtensions.h"
#include "engine/drawing/graphics/Effects.h"
#include "engine/values/Chars.h"
#include "engine/values/Pattern.h"

COMPONENT(TileRack)

static constexpr float tileGap = 20;

static float RowWidth(const std::vector<Ref<DragTile>>& row) {
  float width = -tileGap;
  for (const Ref<DragTile>& tile : row) width += tile->object->Width() + tileGap;
  return width;
}

// --- Building

void TileRack::Build(const std::vector<std::string>& tileValues) {
  for (size_t i = 0; i + 1 < paragraph->between.size(); ++i) {
    spaces.push_back(Duplicate(*spaceTemplate, paragraph->object.Get()));
    spaces.back()->name = "Space" + std::to_string(i);
    spaces.back()->GetInSubtree<Text>()->SetFontSize(paragraph->FontSize());
  }
  for (const std::string& value : tileValues) MakeTile(value);
  PositionTiles();
  OnTilesRearranged();
}

void TileRack::MakeTile(const std::string& value) {
  constexpr float padding = 50;
  Ref<SceneObject> tile = Duplicate(*tileTemplate, tileLayer.Get());
  tile->name = "Tile" + std::to_string(tiles.size());
  Ref<Text> label = tile->GetInSubtree<Text>();
  label->SetText(Chars::Trim(value));
  label->SetBold(Pattern(R"(^\W+$)").IsFoundIn(value));  // makes it easier to tell a comma from a full stop
  auto width = [&] { return std::max(tileTemplate->Width(), label->PreferredSize().x + padding); };
  while (width() > tileLayer->Width() && label->FontSize() > 8)
    label->SetFontSize(std::floor(0.8f * label->FontSize()));
  tile->SetWidth(width());
  AddTile(*tile, value)->onBeginDrag = {this, [this] { PositionSpaces(); }};
}

bool TileRack::FitsRack(const std::vector<Ref<DragTile>>& row) const { return RowWidth(row) <= tileLayer->Width(); }

TileRack::Rows TileRack::ArrangeInRows(const std::vector<Ref<DragTile>>& shuffled) const {
  Rows rows(1);
  for (const Ref<DragTile>& tile : shuffled) {
    rows.back().push_back(tile);
    if (rows.back().size() == 1 || FitsRack(rows.back())) continue;
    rows.back().pop_back();
    rows.push_back({tile});
  }
  return rows;
}

void TileRack::PositionTiles() {
  constexpr float closeRowStep = 90;
  std::vector<Ref<DragTile>> shuffled = tiles;
  const Rows rows = ArrangeInRows(Shuffle(shuffled));
  const float step = rows.size() > 2 ? closeRowStep : rowStep, height = step * float(rows.size());
  float y = (height - step) / 2;
  for (const auto& row : rows) {
    float x = -RowWidth(row) / 2;
    for (const Ref<DragTile>& tile : row) {
      const float width = tile->object->Width();
      tile->home = Vec2(x + width / 2, y);
      tile->object->SetLocalPosition(*tile->home);
      Ref<SceneObject> back = Duplicate(*homeTemplate, tileLayer.Get());
      back->name = "TileBack";
      back->SetWidth(width);
      back->SetLocalPosition(*tile->home);
      back->SetAsFirstSibling();
      x += width + tileGap;
    }
    y -= step;
  }
  tileLayer->SetScale(std::min(1.f, tileLayer->Height() / height));
}

// --- Dropping

// A tile dropped below the text's box goes back to the rack, even if a gap is near, because with three rows, the rack
// reaches up to the text's last line.
int TileRack::SpaceUnder(const DragTile& tile) const {
  const SceneObject& sheet = *answerBox->object;
  if (tile.object->ConvertPointTo(sheet, {}).y < sheet.LocalRect().Bottom()) return -1;
  return NearestSpace(tile.object->Position(), gapDropDistance);
}

void TileRack::OnTilesRearranged() {
  PositionSpaces();
  doneButton->SetInteractable(IsAnyTilePlaced() || IsCorrect());  // if nothing is missing, it's right without any tiles
}

// --- Showing

Ref<DragTile> TileRack::TileRestingIn(int gap) const {
  Ref<DragTile> tile = TileIn(gap);
  return tile && !tile->IsHeld() && !tile->IsFlying() ? tile : Ref<DragTile>();
}

void TileRack::PositionSpaces() {
  std::vector<std::string> fillings;
  for (int gap = 0; gap < std::ssize(spaces); ++gap) fillings.push_back(Filling(gap));
  const std::vector<Rect> rooms = paragraph->Show(fillings);
  for (int gap = 0; gap < std::ssize(spaces); ++gap) {
    GapParagraph::Cover(*spaces[gap], rooms[gap]);
    UpdateSpace(gap);
  }
  for (const Ref<DragTile>& tile : tiles) {
    const bool rests = !tile->IsHeld() && !tile->IsFlying();
    Ref<SceneObject> look = tile->object->Find("Look");
    look->SetActive(!rests || tile->IsAtHome());
    look->Get<Shadow>()->SetEnabled(rests);
    if (rests && !tile->IsAtHome()) tile->object->SetPosition(spaces[tile->index]->Position());
  }
}

void TileRack::UpdateSpace(int gap) {
  const Ref<DragTile> tile = TileRestingIn(gap);
  spaces[gap]->Find("Filled")->SetActive(bool(tile));
  Ref<Text> label = spaces[gap]->GetInSubtree<Text>();
  label->SetText(tile ? Chars::Trim(tile->value) : TileIn(gap) ? "" : EmptyGapWord(gap));
  label->SetColor(tile ? Palette::text : Palette::error);
}

// --- Marking

bool TileRack::AreAnswersPlaced(const std::vector<std::string>& answers) const {
  return Every(answers, [this](const std::string& answer, int gap) {
    Ref<DragTile> tile = TileIn(gap);
    return tile && !tile->IsHeld() && tile->value == answer;
  });
}

void TileRack::CheckAnswer() {
  submitStatus = IsCorrect() ? 1 : -1;
  if (submitStatus == -1 && !InAssessment()) answerBox->ShowMistake();
}
