#include "games/wordsearch/WordSearch.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "core/Util.h"
#include "core/colours/BrandColor.h"
#include "core/colours/Palette.h"
#include "engine/tasks/Waits.h"
#include "engine/ui/Layout.h"
#include "engine/values/Chars.h"
#include "engine/values/Log.h"
#include "localisation/Terms.h"

COMPONENT(WordSearchTile)
COMPONENT(WordSearch)

void WordSearchTile::SetSelected(bool selected) {
  tileBackground->SetColor(selected ? BrandColor::SetSaturation(BrandColor::Red, 0.1f) : Palette::surface);
  tileLabel->SetColor(selected ? Palette::Current().full : Palette::text);
  tileBackground->object->SetScale(selected ? 0.86f : 1);
}

void WordSearchTile::OnPointerDown(const PointerEvent& event) { wordSearch->BeginSelection(this, event.position); }
void WordSearchTile::OnDrag(const PointerEvent& event) { wordSearch->UpdateSelection(event.position); }
void WordSearchTile::OnPointerUp(const PointerEvent&) { wordSearch->EndSelection(); }

// --- A game and its words

void WordSearch::Awake() { wordSearchWords->LoadWords(); }

void WordSearch::SetUpGame(std::string mode) {
  if (wordSearchWords->words.empty()) return Log::Error("The word search has no words.");
  BeginGame(mode);

  refreshes = 3;
  refreshButton->object->SetActive(!IsTimed());
  refreshButton->SetPressable(true);
  ShowRecord(*mostWordsText, "wordsearchMostWordsFound", recordSection);
  ShowRecord(*mostStarsText, "wordsearchMostStarsEarned", recordSection);
  wordsFound = 0;
  wordsFoundText->SetText("0");

  wordSearchView->Show();
  changingWord.Stop();
  changingWord = ChangeWord(0);
  if (IsTimed()) countdown = TimerCountdown(timerTime, 0, timerSound);
}

Routine WordSearch::ChangeWord(float delay) {
  interactionEnabled = false;
  if (delay > 0) co_await Seconds(delay);
  GetNewWord();
  co_await SetUpBoard();
  interactionEnabled = true;
}

void WordSearch::GetNewWord() {
  const int index = Random::Whole(0, int(wordSearchWords->words.size()));
  const auto& [word, pictureName] = wordSearchWords->words[index];
  wordToFind = word;
  activeHint = false;
  currentWordImage->SetPicture(Assets::LoadPicture("WS/" + pictureName));
  currentWordImage->object->SetScale(0.5f);
  Tweens::ScaleTo(*currentWordImage->object, 1, 0.3f).With(Ease::OutBack);
}

Task<void> WordSearch::SetUpBoard() {
  grid.Fill(Chars::ToCodePoints(wordToFind));
  co_await dictionaries->CreateDictionaryOfBadWordsBeginningWith(grid.numAcross);
  grid.FindAndRemoveBadWords(dictionaries->badWordsBeginningWith);
  correctWordBorder->SetActive(false);
  DeactivateAllTiles();
  DealTiles();
}

void WordSearch::DealTiles() {
  for (const auto& tile : std::exchange(board, {})) Destroy(*tile->object);

  const Vec2 boardSize = boardGridLayout->object->Size();
  const float side = std::min(boardSize.x / float(grid.numAcross), boardSize.y / float(grid.numDown));
  boardGridLayout->SetColumns(grid.numAcross);
  boardGridLayout->SetCellSize({side, side});
  for (int row = 0; row < grid.numDown; ++row) {
    for (int column = 0; column < grid.numAcross; ++column) {
      Ref<WordSearchTile> tile = Duplicate(tileTemplate);
      tile->wordSearch = this;
      tile->cell = {row, column};
      tile->tileLabel->SetText(Chars::FromCodePoint(grid.letters[row][column]));
      tile->tileLabel->SetFontSize(side * 0.62f);
      board.push_back(tile);
    }
  }
  LayoutNow(*boardGridLayout->object);
}

Ref<WordSearchTile> WordSearch::TileOfLetter(int letter) const {
  const wordgames::Cell cell = grid.firstLetter.Stepped(grid.step, letter);
  return board.at(cell.row * grid.numAcross + cell.column);
}

// Returns the angle of a line of letters in degrees. Rows count downwards, but angles go anticlockwise.
static float AngleOf(wordgames::Cell step) {
  const float radians = std::atan2(float(-step.row), float(step.column));
  return radians * 180 / std::numbers::pi_v<float>;
}

void WordSearch::SizeAndPositionCorrectWordBorder() {
  const int length = Chars::Length(wordToFind);
  const SceneObject& firstTile = *TileOfLetter(0)->object;
  const SceneObject& lastTile = *TileOfLetter(length - 1)->object;
  const float tileSide = firstTile.Width();
  const float span = Distance(firstTile.LocalPosition(), lastTile.LocalPosition());
  correctWordBorder->SetSize({span + tileSide, tileSide});
  correctWordBorder->SetPosition(Lerp(firstTile.Position(), lastTile.Position(), 0.5f));
  correctWordBorder->SetRotation(AngleOf(grid.step));
}

// --- The finger

void WordSearch::BeginSelection(const Ref<WordSearchTile>& tile, Vec2 finger) {
  if (!interactionEnabled) return;
  DeactivateAllTiles();
  dragging = true;
  lastFinger = finger;
  ActivateTileIfValid(tile);
}

void WordSearch::UpdateSelection(Vec2 finger) {
  if (!dragging) return;
  const Vec2 previousFinger = std::exchange(lastFinger, finger);
  for (const auto& tile : wordgames::TilesAlongLine(board, previousFinger, finger)) {
    const bool goesBack = activeTiles.size() > 1 && tile == activeTiles[activeTiles.size() - 2];
    if (goesBack) {
      activeTiles.back()->SetSelected(false);
      activeTiles.pop_back();
    } else {
      ActivateTileIfValid(tile);
    }
  }
}

void WordSearch::ActivateTileIfValid(const Ref<WordSearchTile>& tile) {
  const bool isValid = activeTiles.empty() || ContinuesSelection(*tile);
  if (!isValid) return;
  activeTiles.push_back(tile);
  tile->SetSelected(true);
  tileSound->Play();
}

// Any neighbour can be the second tile. After that, the line has to go on in the same direction.
bool WordSearch::ContinuesSelection(const WordSearchTile& tile) const {
  const wordgames::Cell last = activeTiles.back()->cell;
  if (activeTiles.size() == 1) return wordgames::AreNeighbours(last, tile.cell);

  const wordgames::Cell first = activeTiles[0]->cell;
  const wordgames::Cell second = activeTiles[1]->cell;
  const wordgames::Cell direction{second.row - first.row, second.column - first.column};
  return last.Stepped(direction) == tile.cell;
}

void WordSearch::DeactivateAllTiles() {
  dragging = false;
  for (const auto& tile : std::exchange(activeTiles, {})) tile->SetSelected(false);
}

void WordSearch::EndSelection() {
  std::string currentWord;
  for (const auto& tile : activeTiles) currentWord += tile->tileLabel->GetText();
  DeactivateAllTiles();
  CheckWord(currentWord);
}

void WordSearch::CheckWord(const std::string& currentWord) {
  const bool isCorrect = currentWord == wordToFind || Util::ReverseString(currentWord) == wordToFind;
  if (!isCorrect) return;

  SizeAndPositionCorrectWordBorder();
  correctWordBorder->SetActive(true);
  Sparkle(correctWordBorder->Position());
  ++wordsFound;
  wordsFoundText->SetText(std::to_string(wordsFound));

  const bool earnsStar = Score(wordsFound, "Wordsearch");
  if (earnsStar) starEarnedSound->Play();
  else correctWordSound->Play();
  changingWord = ChangeWord(0.5f);
}

// --- The buttons

// Highlights the word's first letter for three seconds.
void WordSearch::HintButtonOnClick(Ref<SceneObject> hintButton) {
  if (!interactionEnabled) return;
  if (activeHint) return ShowMessage(Terms::messageCannotUseAnotherHint());

  hintSound->Play();
  interactionEnabled = false;
  activeHint = true;
  hintButton->Get<Button>()->SetPressable(false);

  Ref<Image> firstLetter = TileOfLetter(0)->tileBackground;
  firstLetter->drawOnTop = true;
  firstLetter->SetColor(Palette::star);
  hint = TweenSequence(&*firstLetter)
             .Append(Tweens::ScaleTo(*firstLetter->object, 1.5f, 1))
             .Append(Tweens::ScaleTo(*firstLetter->object, 1, 1))
             .Append(Tweens::ColorTo(*firstLetter, Palette::surface, 1))
             .Then(this, [this, firstLetter] {
               firstLetter->drawOnTop = false;
               interactionEnabled = true;
             });
}

void WordSearch::RefreshButtonOnClick() {
  if (!interactionEnabled) return;
  if (activeHint) return ShowMessage(Terms::messageCannotRefreshBoard());
  --refreshes;
  refreshButton->SetPressable(refreshes > 0);
  changingWord = ChangeWord(0.25f);  // the delay makes a double tap count as one refresh
}

void WordSearch::ShowGameOver(bool pauseGame) {
  paused = pauseGame;
  DeactivateAllTiles();
  if (hint.IsRunning()) hint.Complete();  // must come first, because it gives control back to the child
  if (!pauseGame) {
    gameOverSound->Play();
    changingWord.Stop();
    interactionEnabled = false;
  }
  gameOver->Open(wordsFound);
}
