#include "questionstyles/puzzles/QSWordSearch.h"

#include <stdexcept>

#include "core/Util.h"
#include "core/colours/BrandColor.h"
#include "core/colours/Palette.h"
#include "engine/tasks/Waits.h"
#include "engine/ui/Layout.h"
#include "engine/values/Chars.h"
#include "localisation/Terms.h"

static QuestionTheme WordSearchTheme(const Question& question) {
  if (!BuildSettings::IsCurrentProduct(Constants::SPELL)) return {.productId = Constants::ENGLISH};
  return ProductTheme(Chars::ReplaceAll(Terms::questionWS(), "%s", question.question));
}

COMPONENT(QSWordSearchTile)
QUESTION_STYLE(QSWordSearch, {"ws", WordSearchTheme})

void QSWordSearchTile::SetSelected(bool isSelected) {
  tileLabel->SetColor(isSelected ? BrandColor::EmergencyBlack : BrandColor::Grey);
  tileBackground->SetColor(isSelected ? BrandColor::SetSaturation(BrandColor::Purple, 0.2f) : Palette::surface);
  object->Get<Graphic>()->SetColor(isSelected ? BrandColor::Purple : Palette::Current().medium);
}

// --- The board

void QSWordSearch::LoadQuestion(const Question& question) {
  wordToFind = BuildSettings::IsCurrentProduct(Constants::SPELL) ? question.question : question.a;
  if (Chars::IsBlank(wordToFind)) throw std::invalid_argument("there is no word to find");

  board = WordSearchBoard(wordToFind);
  BuildTiles();
  ShowLetters();
  DeactivateTiles();
  ExerciseManager()->SetHintOverride({this, [this] { ShowHint(); }});
  FindAndRemoveBadWords();
}

void QSWordSearch::BuildTiles() {
  for (int row = 0; row < WordSearchBoard::numDown; ++row) {
    for (int column = 0; column < board.NumAcross(); ++column) AddTile({row, column});
  }
  FitBoard();
}

void QSWordSearch::FitBoard() {
  constexpr float height = 570, margin = 16;
  constexpr float cellSize = height / WordSearchBoard::numDown;
  const int columns = board.NumAcross();
  const Vec2 boardSize = Vec2(columns, WordSearchBoard::numDown) * cellSize + Vec2(margin, margin) * 2;

  wordSearchGrid->SetCellSize({cellSize, cellSize});
  wordSearchGrid->SetColumns(columns);
  answerBox->object->SetSize(boardSize);
  answerBox->object->SetScale(std::min(boardArea->Width() / boardSize.x, boardArea->Height() / boardSize.y));
  LayoutNow(*object);
  wordSearchGrid->SetEnabled(false);  // otherwise, the grid would move tiles when the hint changes their order
}

void QSWordSearch::AddTile(WordSearchBoard::Cell cell) {
  const Tile tile = Duplicate(tileTemplate, wordSearchGrid->object.Get());
  tile->cell = cell;
  tile->SetSelected(false);
  ListenToPointer(*tile->object, PointerKind::Down, this, [this, tile](const PointerEvent&) { Press(tile); });
  ListenToPointer(*tile->object, PointerKind::Up, this, [this](const PointerEvent&) { tileUnderFinger = {}; });
  ListenToPointer(*tile->middle, PointerKind::Enter, this, [this, tile](const PointerEvent&) { ExtendLineTo(tile); });
  tiles.push_back(tile);
}

void QSWordSearch::ShowLetters() {
  for (const Tile& tile : tiles) {
    const std::string letter = board.LetterAt(tile->cell);
    tile->tileLabel->SetText(letter);
    tile->object->name = letter;
  }
}

Task<void> QSWordSearch::FindAndRemoveBadWords() {
  const int maxLength = board.NumAcross();  // no line of letters is longer
  co_await dictionaries->CreateDictionaryOfBadWordsBeginningWith(maxLength);
  board.FindAndRemoveBadWords(dictionaries->badWordsBeginningWith);
  ShowLetters();
}

QSWordSearch::Tile QSWordSearch::TileAt(WordSearchBoard::Cell cell) const {
  return tiles.at(cell.row * board.NumAcross() + cell.column);
}

// --- Selecting

bool QSWordSearch::IsInLine(const Tile& tile) const { return std::ranges::count(activeTiles, tile) > 0; }

void QSWordSearch::Press(const Tile& tile) {
  if (isFound || ExerciseManager()->IsHelpMenuOpen()) return;
  if (IsInLine(tile)) {
    slideBeganOnLine = true;
    if (tile == activeTiles.back()) DeactivateLastTile();
  } else {
    slideBeganOnLine = StartOrExtendLine(tile);
  }
  tileUnderFinger = tile;
  Input::IgnoreSecondTap();  // a double tap would deselect the letter again
}

// Adds the letter to the line. If it isn't next to the line's only letter, that letter was a stray tap, so a new line
// starts here. Longer lines stay. Returns true if the letter is now in the line.
bool QSWordSearch::StartOrExtendLine(const Tile& tile) {
  ActivateTileIfValid(tile);
  const bool wasAdded = activeTiles.back() == tile;
  const bool isStrayTap = !wasAdded && activeTiles.size() == 1;
  if (!isStrayTap) return wasAdded;

  DeactivateTiles();
  ActivateTileIfValid(tile);
  return true;
}

// Selects the tile that the finger has slid onto. If the finger goes back along the line, deselects the last one
// instead.
void QSWordSearch::ExtendLineTo(const Tile& tile) {
  if (!tileUnderFinger || !Input::IsFingerDown() || tile == tileUnderFinger) return;
  // If the slide began on the line's last letter, the press has just deselected that letter, so select it again.
  if (!IsInLine(tileUnderFinger)) ActivateTileIfValid(tileUnderFinger);
  if (slideBeganOnLine) SelectSkippedTiles(tile);
  tileUnderFinger = tile;

  const bool isSecondToLast = activeTiles.size() > 1 && tile == activeTiles[activeTiles.size() - 2];
  if (!IsInLine(tile)) ActivateTileIfValid(tile);
  else if (isSecondToLast) DeactivateLastTile();
}

// Selects the tiles before this one, by extending the line to its predecessor, which does the same again. A quick
// finger skips tiles, and an unsteady one leaves the line for a moment.
void QSWordSearch::SelectSkippedTiles(const Tile& tile) {
  const bool isFingerOnLine = IsInLine(tileUnderFinger) || IsInLine(tile);
  const Tile start = isFingerOnLine ? tileUnderFinger : activeTiles.back();
  const WordSearchBoard::Cell offset = tile->cell - start->cell;
  const int steps = std::max(std::abs(offset.row), std::abs(offset.column));
  const WordSearchBoard::Cell step = {offset.row / steps, offset.column / steps};
  const bool isStraight = step * steps == offset;
  if (isStraight && steps > 1) ExtendLineTo(TileAt(tile->cell - step));
}

// Makes the tiles in the line's row or column easier to hit with a finger that strays sideways. Doesn't extend them
// along the line, because a finger that goes slightly too far would select the next letter.
void QSWordSearch::WidenTouchAreas() {
  WordSearchBoard::Cell first, step;
  if (activeTiles.size() > 1) {
    first = activeTiles[0]->cell;
    step = activeTiles[1]->cell - first;
  }
  const bool isVertical = step.row != 0 && step.column == 0;
  const bool isHorizontal = step.column != 0 && step.row == 0;

  for (const Tile& tile : tiles) {
    Vec2 size = tileTemplate->middle->Size();
    if (isVertical && tile->cell.column == first.column) size.x = tile->object->Width();
    if (isHorizontal && tile->cell.row == first.row) size.y = tile->object->Height();
    tile->middle->SetSize(size);
  }
}

// The second tile can be any neighbour of the first. All others must continue in the same direction.
bool QSWordSearch::ContinuesLine(const Tile& tile) const {
  if (activeTiles.empty()) return true;
  const WordSearchBoard::Cell step = tile->cell - activeTiles.back()->cell;
  const bool isNeighbour = std::abs(step.row) <= 1 && std::abs(step.column) <= 1;
  if (activeTiles.size() == 1) return isNeighbour;
  const WordSearchBoard::Cell direction = activeTiles[1]->cell - activeTiles[0]->cell;
  return isNeighbour && step == direction;
}

// A single letter is only an answer if the word has no others.
bool QSWordSearch::IsLineLongEnough() const { return activeTiles.size() > 1 || board.WordCells().size() == 1; }

void QSWordSearch::ActivateTileIfValid(const Tile& tile) {
  if (!ContinuesLine(tile)) return;
  activeTiles.push_back(tile);
  WidenTouchAreas();
  tile->SetSelected(true);
  resetButton->SetInteractable(true);
  if (IsLineLongEnough()) doneButton->SetInteractable(true);
}

void QSWordSearch::DeactivateLastTile() {
  activeTiles.back()->SetSelected(false);
  activeTiles.pop_back();
  WidenTouchAreas();
  if (activeTiles.empty()) DisableButtons();
}

void QSWordSearch::DeactivateTiles() {
  for (const Tile& tile : std::exchange(activeTiles, {})) tile->SetSelected(false);
  WidenTouchAreas();
  tileUnderFinger = {};
  DisableButtons();
}

void QSWordSearch::DisableButtons() {
  resetButton->SetInteractable(false);
  doneButton->SetInteractable(false);
}

// --- Marking

void QSWordSearch::CheckWord() {
  std::string selectedWord;
  for (const Tile& tile : activeTiles) selectedWord += board.LetterAt(tile->cell);
  const bool isCorrect = selectedWord == wordToFind || Util::ReverseString(selectedWord) == wordToFind;
  if (isCorrect) return MarkAnswerCorrect();

  const bool isAttempt = IsLineLongEnough();
  DeactivateTiles();
  if (!isAttempt) return;
  MarkAnswer(false);
  if (!InAssessment()) answerBox->ShowMistake();
}

void QSWordSearch::MarkAnswerCorrect() {
  isFound = true;
  DisableButtons();
  SizeAndPositionCorrectWordBorder();
  correctWordBorder->SetActive(true);
  After(correctAnswerDelay, this, [this] { MarkAnswer(true); });
}

void QSWordSearch::SizeAndPositionCorrectWordBorder() {
  const SceneObject& firstTile = *activeTiles.front()->object;
  const SceneObject& lastTile = *activeTiles.back()->object;
  const Vec2 wordDirection = lastTile.LocalPosition() - firstTile.LocalPosition();
  correctWordBorder->SetSize(firstTile.Size() + Vec2(wordDirection.Length(), 0));
  correctWordBorder->SetPosition(Lerp(firstTile.Position(), lastTile.Position(), 0.5f));
  correctWordBorder->SetRotation(std::atan2(wordDirection.y, wordDirection.x) * 180 / std::numbers::pi_v<float>);
}

void QSWordSearch::ShowHint() {
  SceneObject& tile = *TileAt(board.WordCells().front())->object;
  hint.Stop();
  tile.SetScale(1);
  tile.SetAsLastSibling();
  hint = Tweens::ScaleTo(tile, 1.5f, 1).Loop(4, /*pingPong=*/true);
}
