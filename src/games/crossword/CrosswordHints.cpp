// A hint costs one of the puzzle's stars. Only the letters of one word can then be dragged from the tray. For the last
// word, the hint puts one letter in its place instead.
#include <algorithm>
#include <cmath>

#include "games/crossword/Crossword.h"
#include "localisation/Terms.h"
#include "localisation/terms/games.h"

void Crossword::AddHints() {
  const double most = std::max(std::ceil(double(puzzle.WordsAndLocations.size() + 2) / 2), 2.0);
  possibleStars = 2 + int(std::ceil((most - 2) * puzzle.random.Fraction()));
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
  (CurrentHint.empty() ? buyAHintPopup : cannotUseHintPopup)->SetActive(true);
}

void Crossword::BuyHint() {
  buyAHintPopup->SetActive(false);
  if (!interactionEnabled || !chosenHintButton) return;
  std::exchange(chosenHintButton, {})->SetPressable(false);
  --possibleStars;
  UpdatePossibleStars();
  hintSound->Play();

  std::vector<WordInfo> unsolved = puzzle.WordsAndLocations;
  std::erase_if(unsolved, [](const WordInfo& word) { return word.isSolved; });
  const WordInfo& word = unsolved.at(puzzle.random.Whole(0, int(unsolved.size())));
  const std::u32string missing = GetMissingLetters(word);
  ReturnWrongTilesToTray(word);
  FadeOtherClues(word);
  if (unsolved.size() > 1) HideLettersHint(word, missing);
  else ShowFirstLetterHint(word, missing);
}

std::u32string Crossword::GetMissingLetters(const WordInfo& word) const {
  std::u32string missing;
  for (int i = 0; i < int(word.answer.size()); ++i) {
    const Ref<CrosswordTile>& tile = SpaceAt(word.CellOfLetter(i))->currentCrosswordTile;
    if (!tile || !tile->isCorrect) missing += word.answer[i];
  }
  return missing;
}

void Crossword::ReturnWrongTilesToTray(const WordInfo& word) {
  for (int i = 0; i < int(word.answer.size()); ++i) {
    Ref<CrosswordTile> tile = SpaceAt(word.CellOfLetter(i))->currentCrosswordTile;
    if (tile && !tile->isCorrect) tile->MoveToInitialPosition();
  }
}

void Crossword::HideLettersHint(const WordInfo& word, const std::u32string& missingLetters) {
  CurrentHint = word.answer;
  std::u32string wanted = missingLetters;
  for (const Ref<CrosswordTile>& tile : Tiles) {
    const size_t place = tile->isCorrect ? std::u32string::npos : wanted.find(tile->letter);
    if (place == std::u32string::npos) continue;
    wanted.erase(place, 1);
    tile->MoveToInitialPosition();
  }
  EnableOnlyLetters(missingLetters);
}

// Enables only the tiles that the word still needs. Called again after each move, because the child may have put one of
// them into another word, so that another tile with the same letter is needed.
void Crossword::EnableOnlyLetters(std::u32string missingLetters) {
  for (const Ref<CrosswordTile>& tile : Tiles) {
    if (tile->currentBoardSpace) continue;
    const size_t place = missingLetters.find(tile->letter);
    tile->interactable = place != std::u32string::npos;
    tile->look->SetOpacity(tile->interactable ? 1 : 0.5f);
    if (tile->interactable) missingLetters.erase(place, 1);
  }
}

void Crossword::ShowFirstLetterHint(const WordInfo& word, const std::u32string& missingLetters) {
  const auto tile = std::ranges::find_if(Tiles, [&](const Ref<CrosswordTile>& each) {
    return !each->currentBoardSpace && missingLetters.starts_with(each->letter);
  });
  for (int i = 0; tile != Tiles.end() && i < int(word.answer.size()); ++i) {
    Ref<CrosswordBoardSpace> space = SpaceAt(word.CellOfLetter(i));
    if (!space->active) continue;
    (*tile)->MoveToBoardSpace(space);
    PlayPoofEffect(space->object->Position());
    break;
  }
  CheckAnswers();
}

void Crossword::FadeOtherClues(const WordInfo& word) {
  for (const Ref<Text>& line : clues) line->SetOpacity(line->GetText().contains(word.clue) ? 1 : 0.5f);
}

void Crossword::EndLettersHint() {
  CurrentHint.clear();
  for (const Ref<CrosswordTile>& tile : Tiles) {
    tile->interactable = true;
    if (!tile->currentBoardSpace) tile->look->SetOpacity(1);
  }
  for (const Ref<Text>& line : clues) line->SetOpacity(1);
}
