#include "questionstyles/numberline/QSNLConsecutive.h"

#include "core/colours/BrandColor.h"
#include "core/colours/Palette.h"
#include "core/helpers/CollectionExtensions.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "core/helpers/StringExtensions.h"
#include "engine/drawing/graphics/Effects.h"
#include "engine/ui/Groups.h"
#include "engine/ui/Layout.h"

QUESTION_STYLE(QSNLConsecutive, {"nlconsecutive", ProductTheme})

static Ref<Graphic> FaceOfNumberTile(const DragTile& tile) { return tile.object->Find("Face")->Get<Graphic>(); }

void QSNLConsecutive::LoadQuestion(const Question& question) {
  middle = ParseInt(question.a);
  middleLabel->SetText(question.a);
  spaces = {spaceBefore, spaceAfter};
  LayoutNow(*object);
  tileRow->Get<LayoutGroup>()->SetEnabled(false);  // otherwise, the layout would undo the child's moves

  std::vector<int64_t> numbers = ChooseTileNumbers(question.b);
  Shuffle(numbers);
  for (size_t i = 0; i < tileRow->ChildCount(); ++i) SetUpTile(*tileRow->Child(i), numbers[i]);
}

// Returns the two right numbers, up to two wrong ones from the question, and random ones for the remaining tiles.
std::vector<int64_t> QSNLConsecutive::ChooseTileNumbers(const std::string& distractors) const {
  constexpr size_t maxGivenNumbers = 4;
  std::vector<int64_t> numbers = {middle + 1, middle - 1};
  for (const std::string& entry : Chars::Split(distractors, ",")) {
    if (numbers.size() < maxGivenNumbers) numbers.push_back(ParseInt(entry));
  }
  while (numbers.size() < tileRow->ChildCount()) {
    int filler = Random::Whole(0, 10);
    while (std::ranges::count(numbers, filler)) filler = (filler + 1) % 11;
    numbers.push_back(filler);
  }
  return numbers;
}

void QSNLConsecutive::SetUpTile(SceneObject& tileObject, int64_t number) {
  const Ref<DragTile> tile = AddTile(tileObject, std::to_string(number));
  LoadContent(tileObject, tile->value);
  tile->draggableInFlight = true;
  tile->onBeginDrag = {this, [tile] { ResetDisplay(*tile); }};
  tile->onDrop = {this, [this, tile] { DropNumber(*tile); }};
  tile->onTap = {this, [this, tile] { TapNumber(*tile); }};
}

// Putting a tile back into its own space changes nothing, so don't count the same mistake again.
void QSNLConsecutive::DropNumber(DragTile& tile) {
  const int previousSpace = tile.index;
  DropTile(tile);
  if (tile.index != previousSpace) OnTileMoved(tile);
}

void QSNLConsecutive::TapNumber(DragTile& tile) {
  Input::IgnoreSecondTap();  // on a slow device, a double tap would send the tile back
  TapTile(tile);
  OnTileMoved(tile);
}

// Marks the answer if both spaces are full, but not if this tile found no space, so that the same mistake isn't counted
// again.
void QSNLConsecutive::OnTileMoved(DragTile& tile) {
  // This tile, and one that it has pushed out, may still look as if they were in a space.
  for (const Ref<DragTile>& other : tiles) {
    const bool isMovedTile = other.Get() == &tile;
    if (isMovedTile || other->IsAtHome()) ResetDisplay(*other);
  }
  const bool areSpacesFull = FirstFreeSpace() < 0;
  if (!tile.IsAtHome() && areSpacesFull) CheckAnswer();
}

void QSNLConsecutive::CheckAnswer() {
  int mistakes = 0;
  for (int space : {0, 1}) {
    if (!IsCorrect(*TileIn(space))) ++mistakes;
  }
  const bool isWaiting = WaitForCorrections(mistakes);
  if (!isWaiting) MarkAnswer(mistakes == 0);
}

void QSNLConsecutive::ResetDisplay(DragTile& tile) {
  Tweens::Stop(tile.object->Id());
  tile.object->Get<Shadow>()->SetEnabled(true);
  FaceOfNumberTile(tile)->SetColor(Palette::surface);
}

// The tile's face flashes green or red.
void QSNLConsecutive::OnTileLanded(DragTile& tile) {
  if (tile.IsAtHome()) return;
  tile.object->Get<Shadow>()->SetEnabled(false);
  Graphic& face = *FaceOfNumberTile(tile);
  const Color resultColour = IsCorrect(tile) ? BrandColor::Green : BrandColor::Red;
  const Color flash = BrandColor::SetSaturation(resultColour, 0.2f);
  TweenSequence(&tile)
      .Append(Tweens::ColorTo(face, flash, 0.1f))
      .Wait(0.2f)
      .Append(Tweens::ColorTo(face, Palette::surface, 0.1f))
      .Id(tile.object->Id());
}

// Makes each tile flash again, as it did when it landed.
void QSNLConsecutive::ShowMistake() {
  for (const Ref<DragTile>& tile : tiles) OnTileLanded(*tile);
}
