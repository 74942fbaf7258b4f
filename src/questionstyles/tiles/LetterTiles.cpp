#include "questionstyles/tiles/LetterTiles.h"

#include "core/helpers/CollectionExtensions.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "engine/drawing/graphics/Effects.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/values/culture/Culture.h"
#include "ui/keys/InputUtil.h"

COMPONENT(LetterTiles)

// Returns what can be read on the tiles from left to right: on all of them, and in each of two rows. Up to five tiles
// form a single row, so checking two rows only rules out a few more orders.
static std::string ReadableLetters(const std::vector<std::string>& tiles) {
  std::string all, upperRow, lowerRow;
  for (size_t i = 0; i < tiles.size(); ++i) {
    all += tiles[i];
    (i % 2 == 0 ? upperRow : lowerRow) += tiles[i];
  }
  return all + " " + upperRow + " " + lowerRow;
}

// Puts the letters into a new order, in which no bad word can be read, if possible.
static void ShuffleWithoutBadWords(std::vector<std::string>& letters) {
  constexpr int maxTries = 100;
  const std::vector<std::string> solved = letters;
  for (int tries = 0; tries < maxTries; ++tries) {
    letters = solved;
    ShuffleToNewOrder(letters);
    if (!SpellsBadWord(ReadableLetters(letters))) return;
  }
}

// --- The board

void LetterTiles::MakeTilesAndSpaces(Letters letters, int spaceCount) {
  constexpr float spacesAtFullSize = 6;
  if (answer.empty()) throw std::invalid_argument("there is no word");
  ShuffleWithoutBadWords(letters);

  const float scale = std::clamp(spacesAtFullSize / float(spaceCount), 0.f, 1.f);
  const Vec2 size = spaceTemplate->Size() * scale;
  const float widthOfTiles = MakeTiles(letters, size);
  MakeSpaces(spaceCount, size, scale);
  EnlargeToFit(scale, widthOfTiles);
  doneButton->SetInteractable(false);
}

// With more tiles than fit in one row, they alternate between two rows, each half a tile to the right of the last. If
// both rows have the same length, they're lined up instead. Returns the width of the rows.
float LetterTiles::MakeTiles(const Letters& letters, Vec2 size) {
  constexpr float distanceInRow = 1.2f;  // between two neighbours, as a multiple of a tile's width
  const int count = int(letters.size());
  const bool isOneRow = count <= maxTilesInOneRow;
  const bool areRowsAligned = !isOneRow && count % 2 == 0;
  const float step = (isOneRow ? distanceInRow : distanceInRow / 2) * size.x;

  for (int i = 0; i < count; ++i) {
    const bool isInUpperRow = isOneRow || i % 2 == 0;
    float stepsFromMiddle = float(i) - float(count) / 2 + 0.5f;
    if (areRowsAligned) stepsFromMiddle += isInUpperRow ? 0.5f : -0.5f;
    const float y = isInUpperRow ? distanceInRow * size.x : 0;
    MakeTile(letters[i], {stepsFromMiddle * step, y}, size);
  }
  return size.x + step * float(count);
}

// MakeTilesAndSpaces shrinks the tiles of long words. This enlarges the row and the tiles again, as far as the sheet
// has room.
void LetterTiles::EnlargeToFit(float tileScale, float widthOfTiles) {
  const float widthOfRow = border->Width();
  const float growthThatFits = std::min({1 / tileScale, maxRowWidth / widthOfRow, maxTilesWidth / widthOfTiles});
  const float growth = std::max(1.f, growthThatFits);

  // The position is the middle of the row, so a wide row has to move to the right to keep its left margin.
  const float margin = (object->Width() - maxRowWidth) / 2;
  const Vec2 normalPosition = spaceLayer->AnchoredPosition();
  const float leftmostX = margin + widthOfRow * growth / 2;
  for (const Ref<SceneObject>& row : {spaceLayer, answerBox->object}) {
    row->SetScale(growth);
    row->SetAnchoredPosition({std::max(normalPosition.x, leftmostX), normalPosition.y});
  }
  tileLayer->SetScale(growth);
}

void LetterTiles::MakeTile(const std::string& letter, Vec2 position, Vec2 size) {
  const Ref<SceneObject> home = Duplicate(*homeTemplate, tileLayer.Get());
  home->SetSize(size);
  home->SetLocalPosition(position);
  home->SetAsFirstSibling();

  const Ref<SceneObject> tile = Duplicate(*tileTemplate, tileLayer.Get());
  tile->name = letter;
  tile->SetSize(size);
  tile->SetLocalPosition(position);
  LoadContent(*tile, letter);
  AddTile(*tile, letter);
}

// Makes a row of spaces with a border around it.
void LetterTiles::MakeSpaces(int count, Vec2 size, float scale) {
  constexpr float padding = 0.15f;  // as a fraction of a space
  for (int i = 0; i < count; ++i) {
    const float spacesFromMiddle = float(i) - float(count) / 2 + 0.5f;
    const Ref<SceneObject> space = Duplicate(*spaceTemplate, spaceLayer.Get());
    space->SetSize(size);
    space->SetLocalPosition({size.x * spacesFromMiddle, 0});
    space->Find("Dots")->SetScale(scale);
    spaces.push_back(space);
  }
  border->SetSize({size.x * (float(count) + padding), size.y * (1 + padding)});
  if (!spaces.empty()) spaces.front()->Find("Dots")->SetActive(false);  // dots separate a space from the one before it
}

// --- Moving

void LetterTiles::UpdateShadow(DragTile& tile) { tile.object->GetInSubtree<Shadow>()->SetEnabled(tile.IsAtHome()); }

// Near the row, a dragged tile is translucent, so that the spaces show through.
void LetterTiles::OnTileDragged(DragTile& tile) {
  constexpr float opaqueFrom = 200;
  const float distance = std::abs(tile.object->Position().y - spaceLayer->Position().y);
  tile.object->Get<Group>()->SetOpacity(std::clamp(distance / opaqueFrom, 0.5f, 1.f));
}

void LetterTiles::OnTileLanded(DragTile& tile) {
  tile.object->Get<Group>()->SetOpacity(1);
  UpdateShadow(tile);
}

// --- Typing

void LetterTiles::Update() {
  if (!IsKeyboardInteractionEnabled()) return;
  for (const std::string& letter : SplitIntoLetters(InputUtil::GetInputString())) TypeLetter(letter);
  if (InputUtil::GetKeyDown(Key::Backspace)) RemoveLastLetter();
  // While Done is disabled, ignore Return, because it's probably still meant for the previous word.
  const bool isReturn = InputUtil::GetKeyDown(Key::Return) || InputUtil::GetKeyDown(Key::KeypadEnter);
  if (isReturn && doneButton->Interactable()) DoneButtonPressed();
}

// "October" has a capital O and a small one, so prefer the tile that fits the next free space. A tile that was just
// taken out can be typed again, even if it's still flying home.
void LetterTiles::TypeLetter(const std::string& letter) {
  const std::string lowerLetter = Culture::Invariant().Lower(letter);
  auto isTyped = [&](const std::string& value) {
    const bool isApostrophe = value == "’" && letter == "'";
    return isApostrophe || Culture::Invariant().Lower(value) == lowerLetter;
  };
  const int space = FirstFreeSpace();
  const bool hasExpectedLetter = space >= 0 && space < std::ssize(answer);
  const std::string preferredValue = hasExpectedLetter ? answer[space] : letter;

  Ref<DragTile> chosenTile;
  for (const Ref<DragTile>& tile : tiles) {
    const bool isCandidate = tile->IsAtHome() && isTyped(tile->value);
    if (!isCandidate) continue;
    if (!chosenTile || tile->value == preferredValue) chosenTile = tile;
  }
  if (chosenTile) TapTile(*chosenTile);
}

void LetterTiles::RemoveLastLetter() {
  for (int space = int(spaces.size()) - 1; space >= 0; --space)
    if (Ref<DragTile> tile = TileIn(space)) return TapTile(*tile);
}

// --- Marking

void LetterTiles::DoneButtonPressed() {
  MarkAnswer(IsCorrect());
  if (ShouldShowMistake()) answerBox->ShowMistake();
}

// Returns true if the row holds the whole word and no extra letters after it.
bool LetterTiles::IsCorrect() const {
  size_t placedTiles = 0;
  for (const Ref<DragTile>& tile : tiles) {
    if (tile->IsAtHome()) continue;
    const bool isExtraLetter = tile->index >= std::ssize(answer);
    if (isExtraLetter || tile->value != answer[tile->index]) return false;
    ++placedTiles;
  }
  return placedTiles == answer.size();
}
