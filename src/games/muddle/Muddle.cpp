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
  const Decimal kelvraAgeThreshold(8.12);
  if (Decimal::Parse(CurrentStateManager::GetJsonPropertyAs<std::string>(StateKeys::kelvraAge.In("spell")), 0) <=
      kelvraAgeThreshold)
    minWordLength = 2;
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
  for (int place = 0; place < int(board.size()); ++place) {
    if (place == 4) muddleAudio->boardShuffleSound->Play();
    SceneObject& tile = *board[place]->object;
    Tweens::StopTweensOf(tile);
    tile.SetRotation(0);
    Tweens::RotateBy(tile, -360, 0.5f).With(Ease::Linear);
    co_await Seconds(0.1);
    board[place]->tileLabel->SetText(letters.Label(place));
  }
  WordsFoundBySolver = letters.SolveBoard(dictionaries->wordsBeginningWith);
  isDealingLetters = false;
  ResetCurrentWord();
}

bool Muddle::WordIsValid() const {
  return int(currentWord.size()) >= minWordLength && !wordsFoundByPlayer.Contains(currentWord) &&
         dictionaries->IsWordValid(currentWord) && !dictionaries->badWords.Contains(currentWord);
}

bool Muddle::BoardIsComplete() const {
  return !WordsFoundBySolver.IsEmpty() && wordsFoundByPlayer.Size() >= WordsFoundBySolver.Size();
}

// --- A game

void Muddle::SetUpGame(std::string mode) {
  settingUpBoard.Stop();
  if (showIcon.IsRunning()) showIcon.Complete();
  BeginGame(mode);
  reshuffles = 3;
  reshuffleButton->object->SetActive(!IsTimed());
  reshuffleButton->SetPressable(true);
  ShowRecord(*highestScoreText, "muddleHighestPoints", "spell");
  ShowRecord(*mostWordsText, "muddleMostWordsFound", "spell");
  ShowRecord(*mostStarsText, "muddleMostStarsEarned", "spell");
  points = totalWordsFound = 0;
  HintsUsed = wordsFoundByPlayer = {};
  for (const auto& line : std::exchange(wordsFound, {})) Destroy(*line->object);
  UpdateScore();
  SetHint("");
  ResetCurrentWord();
  muddleView->Show();
  settingUpBoard = SetUpBoard();
  if (IsTimed()) countdown = TimerCountdown(timerTime, 1.6f, muddleAudio->timerSound);
}

void Muddle::UpdateScore() {
  wordsText->SetText(std::to_string(totalWordsFound + wordsFoundByPlayer.Size()));
  pointsText->SetText(std::to_string(points));
}

void Muddle::SaveRecords() {
  gameOver->points = points;
  gameOver->SaveRecords(totalWordsFound + int(wordsFoundByPlayer.Size()));
}

void Muddle::ShowGameOver(bool pauseGame) {
  paused = pauseGame;
  if (!pauseGame) muddleAudio->gameOverSound->Play();
  DeactivateAllTiles();
  interactionEnabled = false;
  gameOver->points = points;
  gameOver->Open(totalWordsFound + int(wordsFoundByPlayer.Size()));
  if (pauseGame && BoardIsComplete()) gameOver->SetBoardCompleteDisplay();
}

void Muddle::KeepPlaying() {
  paused = false;
  if (BoardIsComplete()) Reshuffle();
  ResetCurrentWord();
}

// --- A word

void Muddle::CheckWord() {
  interactionEnabled = false;
  if (WordIsValid()) {
    WordCorrect();
    ShowIcon(wordCorrectIcon);
    if (BoardIsComplete()) ShowGameOver(true);
  } else if (int(currentWord.size()) < minWordLength) {
    ResetCurrentWord();
  } else {
    muddleAudio->incorrectWordSound->Play();
    ShowIcon(wordsFoundByPlayer.Contains(currentWord) ? wordAlreadyFoundIcon : wordIncorrectIcon);
  }
}

int Muddle::GetPointsForWord(const std::string& word) {
  const int length = int(word.size());
  return length <= 2 ? 1 : length <= 4 ? 2 : length - 2;
}

void Muddle::WordCorrect() {
  wordsFoundByPlayer.Add(currentWord);
  points += GetPointsForWord(currentWord);
  Ref<Text> line = Duplicate(foundWordTemplate);
  line->SetText(Culture::Invariant().Lower(currentWord));
  line->object->GetInDirectChild<Text>()->SetText(std::to_string(GetPointsForWord(currentWord)));
  line->object->SetAsFirstSibling();
  wordsFound.push_back(line);
  UpdateScore();
  (Score(points) ? muddleAudio->starEarnedSound : muddleAudio->correctWordSound)->Play();
  Sparkle(wordCorrectIcon->object->Position());
  if (currentWord == CurrentHint) SetHint("");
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
  if (!CurrentHint.empty()) return ShowMessage(Terms::messageCannotUseAnotherHint());
  std::string longest;
  for (const std::string& word : WordsFoundBySolver)
    if (word.size() > longest.size() && !wordsFoundByPlayer.Contains(word) && !HintsUsed.Contains(word)) longest = word;
  SetHint(longest);
  HintsUsed.Add(longest);
  hintButton->Get<Button>()->SetPressable(false);
  muddleAudio->hintSound->Play();
}

void Muddle::ReshuffleButtonOnClick() {
  if (!interactionEnabled) return;
  if (!CurrentHint.empty()) return ShowMessage(Terms::messageCannotReshuffleBoard());
  Reshuffle();
}

void Muddle::Reshuffle() {
  SetHint("");
  totalWordsFound += int(std::exchange(wordsFoundByPlayer, {}).Size());
  reshuffleButton->SetPressable(--reshuffles > 0);
  settingUpBoard = SetUpBoard();
}
