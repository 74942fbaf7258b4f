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
  const int across = board.NumAcross();
  for (int place = 0; place < across * WordSearchBoard::numDown; ++place) {
    Tile tile = Duplicate(tileTemplate, wordSearchGrid->object.Get());
    tile->cell = {place / across, place % across};
    tile->SetSelected(false);
    ListenToPointer(*tile->object, PointerKind::Down, this, [this, tile](const PointerEvent&) { Press(tile); });
    ListenToPointer(*tile->object, PointerKind::Up, this, [this](const PointerEvent&) { tileUnderFinger = {}; });
    ListenToPointer(*tile->middle, PointerKind::Enter, this, [this, tile](const PointerEvent&) { ExtendLineTo(tile); });
    tiles.push_back(tile);
  }

  constexpr float side = 570 / WordSearchBoard::numDown, rim = 16;
  const Vec2 size = Vec2(across, WordSearchBoard::numDown) * side + Vec2(rim, rim) * 2;
  wordSearchGrid->SetCellSize({side, side});
  wordSearchGrid->SetColumns(across);
  answerBox->object->SetSize(size);
  answerBox->object->SetScale(std::min(boardArea->Width() / size.x, boardArea->Height() / size.y));
  LayoutNow(*object);
  wordSearchGrid->SetEnabled(false);  // otherwise, the grid would move tiles when the hint changes their order
}

void QSWordSearch::ShowLetters() {
  for (const Tile& tile : tiles) {
    tile->object->name = board.LetterAt(tile->cell);
    tile->tileLabel->SetText(tile->object->name);
  }
}

Task<void> QSWordSearch::FindAndRemoveBadWords() {
  co_await dictionaries->CreateDictionaryOfBadWordsBeginningWith(board.NumAcross());
  board.FindAndRemoveBadWords(dictionaries->badWordsBeginningWith);
  ShowLetters();
}

QSWordSearch::Tile QSWordSearch::TileAt(WordSearchBoard::Cell cell) const {
  return tiles.at(cell.row * board.NumAcross() + cell.column);
}

// --- Selecting

void QSWordSearch::Press(const Tile& tile) {
  if (isFound || ExerciseManager()->IsHelpMenuOpen()) return;
  slideBeganOnLine = std::ranges::count(activeTiles, tile) > 0;
  if (!slideBeganOnLine) StartOrExtendLine(tile);
  else if (tile == activeTiles.back()) DeactivateLastTile();
  tileUnderFinger = tile;
  Input::IgnoreSecondTap();  // a double tap would deselect the letter again
}

// Adds the letter to the line. If it isn't next to the line's only letter, that letter was a stray tap, so a new line
// starts here. Longer lines stay.
void QSWordSearch::StartOrExtendLine(const Tile& tile) {
  ActivateTileIfValid(tile);
  slideBeganOnLine = activeTiles.back() == tile;
  if (slideBeganOnLine || activeTiles.size() > 1) return;
  DeactivateTiles();
  ActivateTileIfValid(tile);
  slideBeganOnLine = true;
}

void QSWordSearch::ExtendLineTo(const Tile& tile) {
  if (!tileUnderFinger || !Input::IsFingerDown() || tile == tileUnderFinger) return;
  auto isTaken = [this](const Tile& one) { return std::ranges::count(activeTiles, one) > 0; };
  // If the slide began on the line's last letter, the press has just deselected that letter, so select it again.
  if (!isTaken(tileUnderFinger)) ActivateTileIfValid(tileUnderFinger);
  // A quick finger skips tiles, and an unsteady one leaves the line for a moment, so select the tiles in between first.
  const Tile from = isTaken(tileUnderFinger) || isTaken(tile) ? tileUnderFinger : activeTiles.back();
  const WordSearchBoard::Cell way = tile->cell - from->cell;
  const int steps = std::max(std::abs(way.row), std::abs(way.column));
  const WordSearchBoard::Cell step = {way.row / steps, way.column / steps};
  if (slideBeganOnLine && steps > 1 && step * steps == way) ExtendLineTo(TileAt(tile->cell - step));
  tileUnderFinger = tile;
  if (!isTaken(tile)) ActivateTileIfValid(tile);
  else if (activeTiles.size() > 1 && tile == activeTiles[activeTiles.size() - 2]) DeactivateLastTile();
}

// Makes the tiles in the line's row or column easier to hit with a finger that strays sideways. Doesn't extend them
// along the line, because a finger that goes slightly too far would select the next letter.
void QSWordSearch::WidenTouchAreas() {
  WordSearchBoard::Cell first, step;
  if (activeTiles.size() > 1) first = activeTiles[0]->cell, step = activeTiles[1]->cell - first;
  for (const Tile& tile : tiles) {
    Vec2 size = tileTemplate->middle->Size();
    if (step.column == 0 && step.row != 0 && tile->cell.column == first.column) size.x = tile->object->Width();
    if (step.row == 0 && step.column != 0 && tile->cell.row == first.row) size.y = tile->object->Height();
    tile->middle->SetSize(size);
  }
}

// The second tile can be any neighbour of the first. All others must continue in the same direction.
void QSWordSearch::ActivateTileIfValid(const Tile& tile) {
  if (!activeTiles.empty()) {
    const WordSearchBoard::Cell step = tile->cell - activeTiles.back()->cell;
    if (std::abs(step.row) > 1 || std::abs(step.column) > 1) return;
    if (activeTiles.size() > 1 && step != activeTiles[1]->cell - activeTiles[0]->cell) return;
  }
  activeTiles.push_back(tile);
  WidenTouchAreas();
  tile->SetSelected(true);
  resetButton->SetInteractable(true);
  if (activeTiles.size() > 1 || board.WordCells().size() == 1) doneButton->SetInteractable(true);
}

void QSWordSearch::DeactivateLastTile() {
  activeTiles.back()->SetSelected(false);
  activeTiles.pop_back();
  WidenTouchAreas();
  if (!activeTiles.empty()) return;
  resetButton->SetInteractable(false);
  doneButton->SetInteractable(false);
}

void QSWordSearch::DeactivateTiles() {
  for (const Tile& tile : std::exchange(activeTiles, {})) tile->SetSelected(false);
  WidenTouchAreas();
  tileUnderFinger = {};
  resetButton->SetInteractable(false);
  doneButton->SetInteractable(false);
}

// --- Marking

void QSWordSearch::CheckWord() {
  std::string currentWord;
  for (const Tile& tile : activeTiles) currentWord += board.LetterAt(tile->cell);
  if (currentWord == wordToFind || Util::ReverseString(currentWord) == wordToFind) return MarkAnswerCorrect();

  const bool isMarked = activeTiles.size() > 1 || board.WordCells().size() == 1;
  DeactivateTiles();
  if (!isMarked) return;
  submitStatus = -1;
  if (!InAssessment()) answerBox->ShowMistake();
}

void QSWordSearch::MarkAnswerCorrect() {
  isFound = true;
  resetButton->SetInteractable(false);
  doneButton->SetInteractable(false);
  SizeAndPositionCorrectWordBorder();
  correctWordBorder->SetActive(true);
  After(correctAnswerDelay, this, [this] { submitStatus = 1; });
}

void QSWordSearch::SizeAndPositionCorrectWordBorder() {
  const SceneObject &first = *activeTiles.front()->object, &last = *activeTiles.back()->object;
  const Vec2 way = last.LocalPosition() - first.LocalPosition();
  correctWordBorder->SetSize(first.Size() + Vec2(way.Length(), 0));
  correctWordBorder->SetPosition(Lerp(first.Position(), last.Position(), 0.5f));
  correctWordBorder->SetRotation(std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>);
}

void QSWordSearch::ShowHint() {
  SceneObject& tile = *TileAt(board.WordCells().front())->object;
  hint.Stop();
  tile.SetScale(1);
  tile.SetAsLastSibling();
  hint = Tweens::ScaleTo(tile, 1.5f, 1).Loop(4, true);
}
