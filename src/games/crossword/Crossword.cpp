#include "games/crossword/Crossword.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "badges/BadgeManager.h"
#include "core/helpers/StringExtensions.h"
#include "engine/tasks/Waits.h"
#include "engine/tweens/Tween.h"
#include "engine/ui/Layout.h"
#include "engine/values/Chars.h"
#include "engine/values/Log.h"
#include "games/shared/StopPopup.h"
#include "localisation/Terms.h"
#include "questionstyles/parts/Letters.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(CrosswordWords)
COMPONENT(Crossword)

void CrosswordWords::LoadWords() {
  words = wordgames::LoadWordTable("CrosswordWords");
  for (auto& [clue, answer] : words) std::erase(answer, ' ');
}

static float AgeForCrossword() {
  const std::string storedAge = CurrentStateManager::GetJsonPropertyAs<std::string>(StateKeys::kelvraAge.In("english"));
  return ParseFloat(storedAge, 5);
}

void Crossword::SetUpGame() {
  ending.Stop();
  ClearBoard();
  interactionEnabled = puzzle.Generate(crosswordWords->words, AgeForCrossword());
  if (!interactionEnabled) return Log::Error("Crossword generation timeout: database is likely empty.");

  visit.Begin();
  introView->Hide(/*animated=*/false);
  resultsView->Hide(/*animated=*/false);
  crosswordView->Show();

  const float cellSide = CellSide();
  DisplayCrossword(cellSide);
  DisplayTiles(cellSide);
  DisplayClues();
  AddHints();
  LayoutNow(*crosswordView->object);
}

void Crossword::ClearBoard() {
  for (const auto& space : std::exchange(board, {})) Destroy(*space->object);
  for (const auto& clue : std::exchange(clues, {})) Destroy(*clue->object);
  for (const auto& tile : std::exchange(Tiles, {})) Destroy(*tile->object->Parent());
}

Ref<CrosswordBoardSpace> Crossword::SpaceAt(wordgames::Cell cell) const {
  return board.at(cell.row * puzzle.crossword[0].size() + cell.column);
}

float Crossword::CellSide() const {
  constexpr float maxSide = 90;
  const size_t columns = puzzle.crossword[0].size();
  const size_t rows = puzzle.crossword.size();
  const Vec2 boardSize = boardLayoutGroup->object->Size();
  return std::min({maxSide, boardSize.x / float(columns), boardSize.y / float(rows)});
}

void Crossword::DisplayCrossword(float side) {
  boardLayoutGroup->SetColumns(int(puzzle.crossword[0].size()));
  boardLayoutGroup->SetCellSize({side, side});

  for (const std::u32string& row : puzzle.crossword) {
    for (char32_t letter : row) {
      Ref<CrosswordBoardSpace> space = Duplicate(boardSpaceTemplate);
      space->active = letter != 0;
      space->border->object->SetActive(space->active);
      space->label->SetFontSize(side * 0.66f);
      space->clueNumber->SetFontSize(std::max(26.f, side * 0.34f));
      board.push_back(space);
    }
  }
  for (const WordInfo& word : puzzle.WordsAndLocations)
    SpaceAt(word.CellOfLetter(0))->clueNumber->SetText(std::to_string(word.clueNumber));
}

// Uses as few rows as the tray's width allows, and makes them about equally long.
static int TrayColumns(int tileCount, float side, float trayWidth) {
  const int rows = int(std::ceil(float(tileCount) * side / trayWidth));
  return (tileCount + rows - 1) / rows;  // rounded up
}

void Crossword::DisplayTiles(float side) {
  std::u32string letters;
  for (const std::u32string& row : puzzle.crossword) letters += row;
  std::erase(letters, 0);
  constexpr int maxTries = 100;  // normally, no bad word can be read after one or two
  for (int tries = 0; tries < maxTries; ++tries) {
    Random::Shuffle(letters);
    if (!SpellsBadWord(Chars::FromCodePoints(letters))) break;
  }

  tilesLayoutGroup->SetColumns(TrayColumns(int(letters.size()), side, tilesLayoutGroup->object->Width()));
  tilesLayoutGroup->SetCellSize({side - 10, side - 10});  // leaves a gap between the tiles

  for (char32_t letter : letters) {
    Ref<CrosswordTile> tile = Duplicate(*tileTemplate)->GetInSubtree<CrosswordTile>();
    tile->crossword = this;
    tile->letter = letter;
    tile->label->SetText(Chars::FromCodePoint(letter));
    tile->label->SetFontSize(side * 0.6f);
    Tiles.push_back(tile);
  }
}

void Crossword::DisplayClues() {
  std::vector<WordInfo> words = puzzle.WordsAndLocations;
  std::ranges::sort(words, {}, &WordInfo::clueNumber);
  for (const WordInfo& word : words) {
    const Ref<SceneObject>& column = word.direction == "across" ? cluesAcross : cluesDown;
    Ref<Text> line = Duplicate(clueTextTemplate, &*column);
    line->SetText(fmt::format("<b>{}:</b> {} ({})", word.clueNumber, word.clue, word.answer.size()));
    clues.push_back(line);
  }
}

void Crossword::PlayPoofEffect(Vec2 canvasPosition) {
  smoke->object->SetPosition(canvasPosition);
  smoke->Play();
  poofSound->Play();
}

void Crossword::CheckAnswers() {
  for (WordInfo& word : puzzle.WordsAndLocations) {
    CheckWord(word);
    const bool isHint = word.answer == CurrentHint;
    if (isHint) UpdateLettersHint(word);
  }
  const bool isComplete = std::ranges::all_of(puzzle.WordsAndLocations, &WordInfo::isSolved);
  if (isComplete) CompletePuzzle();
}

void Crossword::CompletePuzzle() {
  interactionEnabled = false;
  visit.AwardStars(possibleStars, "XWords");
  crosswordResults->starsEarned = possibleStars;
  crosswordResults->UpdateDisplay();
  ending = EndGame();
}

// Marks the word as solved if all its letters are right, and marks each tile as right or wrong.
void Crossword::CheckWord(WordInfo& word) {
  word.isSolved = true;
  for (int i = 0; i < int(word.answer.size()); ++i) {
    Ref<CrosswordTile> tile = SpaceAt(word.CellOfLetter(i))->currentCrosswordTile;
    if (tile) tile->isCorrect = tile->letter == word.answer[i];
    if (!tile || !tile->isCorrect) word.isSolved = false;
  }
}

// Tells the child if the board is full but not solved.
void Crossword::LateUpdate() {
  notSolvedMessage->SetActive(interactionEnabled && std::ranges::all_of(Tiles, IsOnBoard));
}

Routine Crossword::EndGame() {
  solvedSound->Play();
  // Make a wave run across the board.
  for (size_t i = 0; i < board.size(); ++i) {
    const float delay = 0.5f * float(i) / float(board.size());
    Tweens::ScaleTo(*board[i]->object, 1.2f, 0.2f).Loop(2, /*pingPong=*/true).Delay(delay);
    Tweens::ColorTo(*board[i]->background, Color::Hex(0x9BEDBD), 0.2f).Delay(delay);
  }
  co_await Seconds(1);

  ClearBoard();
  crosswordView->Hide(/*animated=*/false);
  resultsView->Show();
  crosswordResults->StartFireworks();
}

// Asks first, because one tap could otherwise discard minutes of work.
void Crossword::ConfirmQuit() {
  const bool hasWork = interactionEnabled && std::ranges::any_of(Tiles, IsOnBoard);
  if (!hasWork) {
    Quit();
    return;
  }
  Games::ShowStopPopup(*quitModal, Terms::titleQuitGame(), Terms::messageAreYouSureYouWantToQuit(),
                       /*collectsStars=*/false, {this, [this] { Quit(); }}, {});
}

Task<void> Crossword::Quit() {
  ending.Stop();
  visit.LogTime("x_words");
  visit.RecordTime();
  co_await BadgeManager::UpdateBadgeProgress("XWORDSSTARS");  // the child may leave before the results do this
  GameVisit::LoadGamesMenu();
}
