// A hint costs one of the puzzle's stars. Only the letters of one word can then be dragged from the tray. For the last
// word, that would be no help, because only its letters are left, so the hint puts one of them in its place instead.
#include <algorithm>
#include <cmath>

#include "games/crossword/Crossword.h"
#include "localisation/Terms.h"
#include "localisation/terms/games.h"

// Returns at least two, and at most one more than half the number of words, rounded up.
int Crossword::DrawPossibleStars() {
  constexpr int minStars = 2;
  const double maxStars = std::ceil(double(puzzle.WordsAndLocations.size()) / 2) + 1;
  return minStars + int(std::ceil((maxStars - minStars) * puzzle.random.Fraction()));
}

// Each star but the last can be spent on a hint.
void Crossword::AddHints() {
  possibleStars = DrawPossibleStars();
  CurrentHint.clear();
  for (int i = 0; i < int(hintButtons.size()); ++i) {
    hintButtons[i]->SetPressable(true);
    hintButtons[i]->object->SetActive(i < possibleStars - 1);
  }
  UpdatePossibleStars();
}

void Crossword::UpdatePossibleStars() {
  const std::string caption = possibleStars == 1 ? Terms::crosswordWinOneStar() : Terms::labelWinUpToXStars();
  starsText->SetText(Format(caption, "<color=#FEC742>" + std::to_string(possibleStars) + "</color>"));
}

void Crossword::HintButtonOnClick(Ref<SceneObject> hintButton) {
  if (!interactionEnabled) return;
  chosenHintButton = hintButton->Get<Button>();
  const bool canBuyHint = CurrentHint.empty();
  if (canBuyHint) buyAHintPopup->SetActive(true);
  else cannotUseHintPopup->SetActive(true);
}

void Crossword::PayForHint() {
  chosenHintButton->SetPressable(false);
  chosenHintButton = {};
  --possibleStars;
  UpdatePossibleStars();
  hintSound->Play();
}

void Crossword::BuyHint() {
  buyAHintPopup->SetActive(false);
  if (!interactionEnabled || !chosenHintButton) return;
  PayForHint();

  std::vector<WordInfo> unsolvedWords = puzzle.WordsAndLocations;
  std::erase_if(unsolvedWords, [](const WordInfo& word) { return word.isSolved; });
  const int index = puzzle.random.Whole(0, int(unsolvedWords.size()));
  const WordInfo& word = unsolvedWords.at(index);
  const std::u32string missingLetters = GetMissingLetters(word);
  ReturnWrongTilesToTray(word);
  FadeOtherClues(word);

  const bool isLastWord = unsolvedWords.size() == 1;
  if (isLastWord) ShowFirstLetterHint(word, missingLetters);
  else HideLettersHint(word, missingLetters);
}

std::u32string Crossword::GetMissingLetters(const WordInfo& word) const {
  std::u32string missingLetters;
  for (int i = 0; i < int(word.answer.size()); ++i) {
    const Ref<CrosswordTile>& tile = SpaceAt(word.CellOfLetter(i))->currentCrosswordTile;
    if (!tile || !tile->isCorrect) missingLetters += word.answer[i];
  }
  return missingLetters;
}

void Crossword::ReturnWrongTilesToTray(const WordInfo& word) {
  for (int i = 0; i < int(word.answer.size()); ++i) {
    Ref<CrosswordTile> tile = SpaceAt(word.CellOfLetter(i))->currentCrosswordTile;
    if (tile && !tile->isCorrect) tile->MoveToInitialPosition();
  }
}

// From now on, only the letters that this word still needs can be dragged.
void Crossword::HideLettersHint(const WordInfo& word, const std::u32string& missingLetters) {
  CurrentHint = word.answer;

  // Take back the tiles that this word needs from wrong places on the board.
  std::u32string neededLetters = missingLetters;
  for (const Ref<CrosswordTile>& tile : Tiles) {
    if (tile->isCorrect) continue;
    const size_t index = neededLetters.find(tile->letter);
    if (index == std::u32string::npos) continue;
    neededLetters.erase(index, 1);
    tile->MoveToInitialPosition();
  }
  EnableOnlyLetters(missingLetters);
}

// Called after each move, while the hint for this word is active.
void Crossword::UpdateLettersHint(const WordInfo& word) {
  if (word.isSolved) EndLettersHint();
  else EnableOnlyLetters(GetMissingLetters(word));
}

// In the tray, enables only the tiles that the word still needs. Called again after each move, because the child may
// have put one of them into another word, so that another tile with the same letter is needed.
void Crossword::EnableOnlyLetters(std::u32string missingLetters) {
  for (const Ref<CrosswordTile>& tile : Tiles) {
    if (IsOnBoard(tile)) continue;
    const size_t index = missingLetters.find(tile->letter);
    tile->interactable = index != std::u32string::npos;
    tile->look->SetOpacity(tile->interactable ? 1 : 0.5f);
    if (tile->interactable) missingLetters.erase(index, 1);
  }
}

// Puts the word's first missing letter in its place. That place is the first free one, because wrong tiles have already
// been returned to the tray.
void Crossword::ShowFirstLetterHint(const WordInfo& word, const std::u32string& missingLetters) {
  const auto tile = std::ranges::find_if(Tiles, [&](const Ref<CrosswordTile>& candidate) {
    return !IsOnBoard(candidate) && missingLetters.starts_with(candidate->letter);
  });
  const Ref<CrosswordBoardSpace> space = FirstFreeSpace(word);
  if (tile != Tiles.end() && space) {
    (*tile)->MoveToBoardSpace(space);
    PlayPoofEffect(space->object->Position());
  }
  CheckAnswers();
}

Ref<CrosswordBoardSpace> Crossword::FirstFreeSpace(const WordInfo& word) const {
  for (int i = 0; i < int(word.answer.size()); ++i) {
    const Ref<CrosswordBoardSpace> space = SpaceAt(word.CellOfLetter(i));
    if (space->active) return space;
  }
  return {};
}

void Crossword::FadeOtherClues(const WordInfo& word) {
  for (const Ref<Text>& line : clues) {
    const bool isClueOfWord = line->GetText().contains(word.clue);
    line->SetOpacity(isClueOfWord ? 1 : 0.5f);
  }
}

void Crossword::EndLettersHint() {
  CurrentHint.clear();
  for (const Ref<CrosswordTile>& tile : Tiles) {
    tile->interactable = true;
    if (!IsOnBoard(tile)) tile->look->SetOpacity(1);
  }
  for (const Ref<Text>& line : clues) line->SetOpacity(1);
}
