#include "games/spaceman/Spaceman.h"

#include <algorithm>

#include "badges/BadgeManager.h"
#include "core/helpers/StringExtensions.h"
#include "data/QuestionDAO.h"
#include "engine/assets/Catalogue.h"
#include "engine/tasks/Waits.h"
#include "engine/tweens/Tween.h"
#include "engine/values/Chars.h"
#include "engine/values/Decimal.h"
#include "engine/values/Log.h"
#include "engine/values/culture/Culture.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(Spaceman)

void Spaceman::KeyboardKey::SetButtonActive(bool active) const {
  const Ref<Image> edge = button->object->Get<Image>();
  button->SetPressable(active);
  edge->SetOpacity(active ? 0.45f : 0);
  background->SetOpacity(active ? 1 : 0.3f);
  label->SetOpacity(active ? 1 : 0.3f);
  if (active) crossIcon->SetActive(false);
}

void Spaceman::Awake() {
  wordSearchWords->LoadWords();
  for (const Ref<Button>& button : keyboard->GetAllInSubtree<Button>(/*includeInactive=*/true)) {
    const SceneObject& parts = *button->object;
    const KeyboardKey key{button, parts.Find("face")->Get<Image>(), parts.Find("face/caption")->Get<Text>(),
                          parts.Find("cross")};
    button->onClick.Add(this, [this, key] { KeyboardButtonOnClick(key); });
    keys.push_back(key);
  }
}

// --- A new word

void Spaceman::SetUpGame() {
  step.Stop();
  step = SetUpWord();
}

Routine Spaceman::SetUpWord() {
  interactionEnabled = false;
  co_await GetWordToFind();
  if (wordToFind.empty()) co_return Log::Error("The spaceman game has no word of five to eight letters.");

  ResetRound();
  ShowRocket();
  visit.Begin();
  interactionEnabled = true;
}

void Spaceman::ResetRound() {
  Tweens::StopInSubtree(*spacemanView->object);
  correctLetters = 0;
  lives = maxLives;
  fuelCounterImage->SetFill(1);
  starCounterImage->SetFill(0);
  for (const KeyboardKey& key : keys) key.SetButtonActive(true);
  SetUpWordToFindGroup();
}

void Spaceman::ShowRocket() {
  introView->Hide(/*animated=*/false);
  resultsView->Hide(/*animated=*/false);
  spacemanView->Show();
  figure->SetRotation(0);
  floater->SetLocalPosition({});
  Tweens::MoveLocalYTo(*floater, 24, 1.6f).With(Ease::InOutSine).Loop(-1, /*pingPong=*/true);
}

static bool SuitsSpaceman(const std::string& word) {
  const bool hasOnlyLetters = word.find_first_of("-' ") == std::string::npos;
  const auto length = Chars::Length(word);
  return hasOnlyLetters && length >= 5 && length <= 8;
}

Task<void> Spaceman::GetWordToFind() {
  const Decimal age = CurrentStateManager::GetJsonProperty(StateKeys::kelvraAge.In("spell"), Decimal(4));

  // Older children get words from their lessons. Words with pictures are for the others, or if no lesson has any.
  wordgames::WordTable candidates;
  if (age >= Decimal(kelvraAgeThreshold)) candidates = co_await WordsFromLessons(age);
  if (candidates.empty()) {
    candidates = wordSearchWords->words;
    std::erase_if(candidates, [](const auto& entry) { return !SuitsSpaceman(entry.first); });
  }

  wordToFind.clear();
  if (candidates.empty()) co_return;
  const int index = Random::Whole(0, int(candidates.size()));
  const auto& [word, pictureName] = candidates[index];
  wordToFind = Culture::Invariant().Lower(word);
  wordToFindImageName = pictureName;
}

// Returns the suitable words of a random lesson, out of the last ones up to the child's level.
Task<wordgames::WordTable> Spaceman::WordsFromLessons(Decimal age) {
  constexpr int firstId = 5001;  // the first spelling lesson
  constexpr int lessonsBack = 10;
  const int nearestId = co_await QuestionDAO::Instance->GetNearestConceptIdFromKelvraAge(age);
  const int minId = std::max(firstId, nearestId - lessonsBack);
  const int maxId = std::max(firstId + lessonsBack, nearestId);

  // Some lessons have no suitable words.
  wordgames::WordTable words;
  for (int tries = 0; tries < 50 && words.empty(); ++tries) {
    const int conceptId = Random::Whole(minId, maxId + 1);
    for (const Question& row : co_await QuestionDAO::Instance->GetQuestionsFromConceptId(conceptId, 1, 15))
      if (SuitsSpaceman(row.question)) words.emplace_back(row.question, "");
  }
  co_return words;
}

void Spaceman::SetUpWordToFindGroup() {
  for (const auto& [text, letter] : std::exchange(lettersToFind, {})) Destroy(*text->object->Parent());
  for (char32_t letter : Chars::ToCodePoints(wordToFind)) {
    const Ref<Text> text = Duplicate(*letterToFindTemplate)->GetInDirectChild<Text>();
    lettersToFind.emplace_back(text, Chars::FromCodePoint(letter));
  }

  const bool hasPicture = !wordToFindImageName.empty();
  wordToFindImage->object->Parent()->SetActive(hasPicture);
  if (hasPicture) wordToFindImage->SetPicture(Assets::LoadPicture("WS/" + wordToFindImageName));
}

// --- Guessing

void Spaceman::KeyboardButtonOnClick(const KeyboardKey& key) {
  if (!interactionEnabled) return;
  key.SetButtonActive(false);

  bool isCorrect = false;
  for (const auto& [text, letter] : lettersToFind) {
    if (letter != key.label->GetText()) continue;
    isCorrect = true;
    ++correctLetters;
    text->SetText(letter);
    Tweens::ScaleTo(*text->object->Parent(), 1.2f, 0.15f).Loop(2, /*pingPong=*/true);
  }
  if (isCorrect) return MarkLetterCorrect();

  key.crossIcon->SetActive(true);
  MarkLetterIncorrect();
}

static void FillSpacemanGauge(Ref<Image> gauge, float fill) {
  Tweens::StopTweensOf(*gauge);
  Tweens::Number(*gauge, gauge->Fill(), fill, 0.3f, [gauge](float value) { gauge->SetFill(value); });
}

void Spaceman::MarkLetterCorrect() {
  letterCorrectSound->Play();
  sparkles->Play();
  const int letterCount = int(lettersToFind.size());
  FillSpacemanGauge(starCounterImage, float(correctLetters) / float(letterCount));
  if (correctLetters >= letterCount) WinWord();
}

void Spaceman::WinWord() {
  visit.AwardStars(maxStars, "Spaceman");
  Tweens::StopTweensOf(*figure);
  Tweens::RotateToWithoutWrapping(*figure, 720, 0.9f);
  step = EndWord(/*hasWon=*/true);
}

void Spaceman::MarkLetterIncorrect() {
  letterIncorrectSound->Play();
  exhaust->Play();
  Tweens::StopTweensOf(*figure);
  figure->SetRotation(0);
  Tweens::PunchRotation(*figure, 20, 0.7f, 5);

  --lives;
  FillSpacemanGauge(fuelCounterImage, float(lives) / maxLives);
  if (lives == 0) step = EndWord(/*hasWon=*/false);
}

// --- The end

Routine Spaceman::EndWord(bool hasWon) {
  interactionEnabled = false;
  co_await Seconds(1);
  ShowGameOver(hasWon);
}

void Spaceman::EndGame() {
  if (interactionEnabled) ShowGameOver(/*hasWon=*/false);
}

void Spaceman::ShowGameOver(bool hasWon) {
  interactionEnabled = false;
  Tweens::StopInSubtree(*spacemanView->object);
  spacemanView->Hide(/*animated=*/false);
  resultsView->Show();
  Input::IgnorePressesFor(0.4);  // the buttons appear where the keys were

  spacemanGameOver->wordToFind = wordToFind;
  spacemanGameOver->starsEarned = hasWon ? maxStars : 0;
  spacemanGameOver->UpdateDisplay(hasWon);
}

Task<void> Spaceman::Quit() {
  visit.LogTime("spaceman");
  visit.RecordTime();
  co_await BadgeManager::UpdateBadgeProgress("SPACEMANSTARS");  // the child may leave before the results do this
  GameVisit::LoadGamesMenu();
}
