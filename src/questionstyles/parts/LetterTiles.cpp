#include "questionstyles/parts/LetterTiles.h"

#include "core/helpers/CollectionExtensions.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "engine/drawing/graphics/Effects.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/values/Chars.h"
#include "engine/values/culture/Culture.h"
#include "ui/keys/InputUtil.h"

COMPONENT(LetterTiles)

// --- Letters

LetterTiles::Letters LetterTiles::SplitIntoLetters(const std::string& word) {
  Letters letters;
  for (char32_t letter : Chars::ToCodePoints(word)) letters.push_back(Chars::FromCodePoint(letter));
  return letters;
}

void LetterTiles::AddRandomLetters(Letters& letters) {
  for (int i = 0; i < 3; ++i) letters.emplace_back(1, char('a' + Random::Whole(0, 26)));
}

// --- The board

// Up to five tiles go in one row, more in two. If their number is odd, the lower row is offset by half a tile.
void LetterTiles::MakeTilesAndSpaces(Letters letters, int spaceCount) {
  if (answer.empty()) throw std::invalid_argument("there is no word");
  ShuffleToNewOrder(letters);
  const float scale = std::clamp(6.f / float(spaceCount), 0.f, 1.f);
  const Vec2 size = spaceTemplate->Size() * scale;
  const int count = int(letters.size());
  const bool isOneRow = count < 6;
  const float step = (isOneRow ? 1.2f : 0.6f) * size.x;

  for (int i = 0; i < count; ++i) {
    bool isUpper = isOneRow || i % 2 == 0;
    float column = float(i) - float(count) / 2 + 0.5f;
    if (!isOneRow && count % 2 == 0) column += isUpper ? 0.5f : -0.5f;
    MakeTile(letters[i], Vec2(column, isOneRow ? 1 : isUpper ? 2 : 0) * step, size);
  }
  for (int i = 0; i < spaceCount; ++i) MakeSpace({size.x * (float(i) - float(spaceCount) / 2 + 0.5f), 0}, size, scale);
  border->SetSize({size.x * (float(spaceCount) + 0.15f), size.y * 1.15f});
  if (!spaces.empty()) spaces.front()->Find("Dots")->SetActive(false);  // dots separate a space from the one before it
  EnlargeToFit(scale, size.x + step * float(count));
  doneButton->SetInteractable(false);
}

// MakeTilesAndSpaces shrinks the tiles of long words. This enlarges the row and the tiles again, as far as the sheet
// has room.
void LetterTiles::EnlargeToFit(float tileScale, float widthOfTiles) {
  const float widthOfRow = border->Width();
  const float growth = std::max(1.f, std::min({1 / tileScale, maxRowWidth / widthOfRow, maxTilesWidth / widthOfTiles}));
  const float margin = (object->Width() - maxRowWidth) / 2;
  const Vec2 usual = spaceLayer->AnchoredPosition();
  for (const Ref<SceneObject>& row : {spaceLayer, answerBox->object}) {
    row->SetScale(growth);
    row->SetAnchoredPosition({std::max(usual.x, margin + widthOfRow * growth / 2), usual.y});
  }
  tileLayer->SetScale(growth);
}

void LetterTiles::MakeTile(const std::string& letter, Vec2 place, Vec2 size) {
  Ref<SceneObject> home = Duplicate(*homeTemplate, tileLayer.Get());
  home->SetSize(size);
  home->SetLocalPosition(place);
  home->SetAsFirstSibling();

  Ref<SceneObject> tile = Duplicate(*tileTemplate, tileLayer.Get());
  tile->name = letter;
  tile->SetSize(size);
  tile->SetLocalPosition(place);
  LoadContent(*tile, letter);
  AddTile(*tile, letter);
}

void LetterTiles::MakeSpace(Vec2 place, Vec2 size, float scale) {
  Ref<SceneObject> space = Duplicate(*spaceTemplate, spaceLayer.Get());
  space->SetSize(size);
  space->SetLocalPosition(place);
  space->Child(0)->SetScale(scale);
  spaces.push_back(space);
}

// --- Moving

void LetterTiles::UpdateShadow(DragTile& tile) { tile.object->GetInSubtree<Shadow>()->SetEnabled(tile.IsAtHome()); }

// Near the row, a dragged tile is translucent, so that the spaces show through.
void LetterTiles::OnTileDragged(DragTile& tile) {
  float distance = std::abs(tile.object->Position().y - spaceLayer->Position().y);
  tile.object->Get<Group>()->SetOpacity(std::clamp(distance / 200, 0.5f, 1.f));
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
  auto isSame = [&](const std::string& value) {
    return Culture::Invariant().Lower(value) == Culture::Invariant().Lower(letter) || (value == "’" && letter == "'");
  };
  const int space = FirstFreeSpace();
  const std::string fitting = space >= 0 && space < std::ssize(answer) ? answer[space] : letter;
  Ref<DragTile> found;
  for (const Ref<DragTile>& tile : tiles)
    if (tile->IsAtHome() && isSame(tile->value) && (!found || tile->value == fitting)) found = tile;
  if (found) TapTile(*found);
}

void LetterTiles::RemoveLastLetter() {
  for (int space = int(spaces.size()) - 1; space >= 0; --space)
    if (Ref<DragTile> tile = TileIn(space)) return TapTile(*tile);
}

// --- Marking

void LetterTiles::DoneButtonPressed() {
  submitStatus = IsCorrect() ? 1 : -1;
  if (submitStatus == -1 && !InAssessment()) answerBox->ShowMistake();
}

// Returns true if the row holds the whole word and no extra letters after it.
bool LetterTiles::IsCorrect() const {
  size_t placed = 0;
  for (const Ref<DragTile>& tile : tiles) {
    if (tile->IsAtHome()) continue;
    if (tile->index >= std::ssize(answer) || tile->value != answer[tile->index]) return false;
    ++placed;
  }
  return placed == answer.size();
}
