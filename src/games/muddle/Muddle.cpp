#include "games/muddle/Muddle.h"

#include "core/helpers/StringExtensions.h"
#include "engine/tasks/Waits.h"
#include "engine/values/Decimal.h"
#include "engine/values/culture/Culture.h"
#include "localisation/Terms.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(MuddleAudio)
COMPONENT(Muddle)

// --- The board

void Muddle::Awake() {
  const Decimal age = CurrentStateManager::GetJsonProperty(StateKeys::kelvraAge.In("spell"));
  const Decimal maxAgeForShortWords(8.12);  // in years
  if (age <= maxAgeForShortWords) minWordLength = 2;

  introDescription->SetText(
      Format(Terms::muddleAgeDependentDescription(), {{"%1", minWordLength}, {"%2", MuddleBoard::maxWordLength}}));
  CreateBoard();
  LoadDictionaries();
}

Task<void> Muddle::LoadDictionaries() {
  co_await dictionaries->CreateDictionaryOfBadWordsBeginningWith(MuddleBoard::maxWordLength);
  co_await dictionaries->CreateDictionaryOfWordsBeginningWith(minWordLength, MuddleBoard::maxWordLength);
  dictionariesLoaded = true;
}

void Muddle::CreateBoard() {
  for (int row = 0; row < MuddleBoard::numDown; ++row) {
    for (int column = 0; column < MuddleBoard::numAcross; ++column) {
      Ref<MuddleTile> tile = Duplicate(tileTemplate);
      tile->muddle = this;
      tile->cell = {row, column};
      board.push_back(tile);
    }
  }
}

Routine Muddle::SetUpBoard() {
  interactionEnabled = false;
  isDealingLetters = true;
  WordsFoundBySolver = {};
  // Clear all old letters first, because a mix of old and new ones could spell anything.
  for (const auto& tile : board) tile->tileLabel->SetText("");
  co_await Until([this] { return dictionariesLoaded; });

  letters = MuddleBoard::Draw(dictionaries->badWordsBeginningWith);
  for (int index = 0; index < int(board.size()); ++index) {
    if (index == 4) muddleAudio->boardShuffleSound->Play();  // once the first four letters are shown
    SceneObject& tile = *board[index]->object;
    Tweens::StopTweensOf(tile);
    tile.SetRotation(0);
    Tweens::RotateBy(tile, -360, 0.5f).With(Ease::Linear);
    co_await Seconds(secondsPerLetter);
    board[index]->tileLabel->SetText(letters.Label(index));
  }

  WordsFoundBySolver = letters.SolveBoard(dictionaries->wordsBeginningWith);
  isDealingLetters = false;
  ResetCurrentWord();
}

bool Muddle::WordIsValid() const {
  const bool isLongEnough = int(currentWord.size()) >= minWordLength;
  const bool isNew = !wordsFoundByPlayer.Contains(currentWord);
  return isLongEnough && isNew && dictionaries->IsWordValid(currentWord) &&
         !dictionaries->badWords.Contains(currentWord);
}

// Only compares the numbers of words, so words that the solver has missed count, too.
bool Muddle::BoardIsComplete() const {
  const bool isBoardReady = !WordsFoundBySolver.IsEmpty();
  return isBoardReady && wordsFoundByPlayer.Size() >= WordsFoundBySolver.Size();
}

// --- A game

void Muddle::SetUpGame(std::string mode) {
  settingUpBoard.Stop();
  if (showIcon.IsRunning()) showIcon.Complete();
  BeginGame(mode);

  reshuffles = 3;
  reshuffleButton->object->SetActive(!IsTimed());
  reshuffleButton->SetPressable(true);
  ShowRecord(*highestScoreText, "muddleHighestPoints", recordSection);
  ShowRecord(*mostWordsText, "muddleMostWordsFound", recordSection);
  ShowRecord(*mostStarsText, "muddleMostStarsEarned", recordSection);

  ResetScore();
  HintsUsed = {};
  SetHint("");
  ResetCurrentWord();

  muddleView->Show();
  settingUpBoard = SetUpBoard();
  const float dealingTime = float(board.size() * secondsPerLetter);
  if (IsTimed()) countdown = TimerCountdown(timerTime, /*delay=*/dealingTime, muddleAudio->timerSound);
}

void Muddle::ResetScore() {
  points = 0;
  totalWordsFound = 0;
  wordsFoundByPlayer = {};
  for (const auto& line : std::exchange(wordsFound, {})) Destroy(*line->object);
  UpdateScore();
}

void Muddle::UpdateScore() {
  wordsText->SetText(std::to_string(WordsFoundInGame()));
  pointsText->SetText(std::to_string(points));
}

void Muddle::SaveRecords() {
  gameOver->points = points;
  gameOver->SaveRecords(WordsFoundInGame());
}

void Muddle::ShowGameOver(bool pauseGame) {
  paused = pauseGame;
  if (!pauseGame) muddleAudio->gameOverSound->Play();
  DeactivateAllTiles();
  interactionEnabled = false;

  gameOver->points = points;
  gameOver->Open(WordsFoundInGame());
  if (pauseGame && BoardIsComplete()) gameOver->SetBoardCompleteDisplay();
}

void Muddle::KeepPlaying() {
  paused = false;
  if (BoardIsComplete()) Reshuffle();
  ResetCurrentWord();
}

// --- A word

void Muddle::CheckWord() {
  interactionEnabled = false;  // until ResetCurrentWord
  const bool isTooShort = int(currentWord.size()) < minWordLength;
  if (isTooShort) return ResetCurrentWord();

  if (WordIsValid()) {
    WordCorrect();
    ShowIcon(wordCorrectIcon);
    if (BoardIsComplete()) ShowGameOver(/*pauseGame=*/true);
  } else {
    const bool isAlreadyFound = wordsFoundByPlayer.Contains(currentWord);
    muddleAudio->incorrectWordSound->Play();
    ShowIcon(isAlreadyFound ? wordAlreadyFoundIcon : wordIncorrectIcon);
  }
}

int Muddle::GetPointsForWord(const std::string& word) {
  const int length = int(word.size());
  if (length <= 2) return 1;
  return length <= 4 ? 2 : length - 2;
}

void Muddle::WordCorrect() {
  const int pointsForWord = GetPointsForWord(currentWord);
  wordsFoundByPlayer.Add(currentWord);
  points += pointsForWord;
  ListWord(pointsForWord);
  UpdateScore();

  const bool earnsStar = Score(points);
  if (earnsStar) muddleAudio->starEarnedSound->Play();
  else muddleAudio->correctWordSound->Play();
  Sparkle(wordCorrectIcon->object->Position());
  if (currentWord == CurrentHint) SetHint("");
}

void Muddle::ListWord(int pointsForWord) {
  Ref<Text> line = Duplicate(foundWordTemplate);
  line->SetText(Culture::Invariant().Lower(currentWord));
  line->object->GetInDirectChild<Text>()->SetText(std::to_string(pointsForWord));
  line->object->SetAsFirstSibling();
  wordsFound.push_back(line);
}

void Muddle::ShowIcon(const Ref<Image>& icon) {
  icon->object->SetActive(true);
  showIcon = Tweens::FadeTo(*icon, 0, 0.2f).Delay(0.5f).Then(this, [this, icon] {
    icon->object->SetActive(false);
    icon->SetOpacity(1);
    ResetCurrentWord();
  });
}

void Muddle::ResetCurrentWord() {
  currentWord.clear();
  currentWordText->SetText("");
  currentHintText->object->SetActive(true);
  interactionEnabled = !gameOverPopup->ActiveSelf() && !isDealingLetters;
}

// --- The buttons

void Muddle::SetHint(const std::string& word) {
  CurrentHint = word;
  currentHintText->SetText(Culture::Invariant().Lower(word));
}

void Muddle::HintButtonOnClick(Ref<SceneObject> hintButton) {
  if (!interactionEnabled) return;
  const bool hasHint = !CurrentHint.empty();
  if (hasHint) return ShowMessage(Terms::messageCannotUseAnotherHint());

  const std::string word = LongestMissingWord();
  SetHint(word);
  HintsUsed.Add(word);
  hintButton->Get<Button>()->SetPressable(false);
  muddleAudio->hintSound->Play();
}

std::string Muddle::LongestMissingWord() const {
  std::string longest;
  for (const std::string& word : WordsFoundBySolver) {
    const bool isKnown = wordsFoundByPlayer.Contains(word) || HintsUsed.Contains(word);
    if (word.size() > longest.size() && !isKnown) longest = word;
  }
  return longest;
}

void Muddle::ReshuffleButtonOnClick() {
  if (!interactionEnabled) return;
  const bool hasHint = !CurrentHint.empty();
  if (hasHint) return ShowMessage(Terms::messageCannotReshuffleBoard());
  Reshuffle();
}

void Muddle::Reshuffle() {
  SetHint("");
  totalWordsFound += int(wordsFoundByPlayer.Size());
  wordsFoundByPlayer = {};
  --reshuffles;  // may fall below 0, because a complete board can always be replaced
  reshuffleButton->SetPressable(reshuffles > 0);
  settingUpBoard = SetUpBoard();
}
