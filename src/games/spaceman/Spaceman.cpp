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
  button->SetPressable(active);
  button->object->Get<Image>()->SetOpacity(active ? 0.45f : 0);  // the edge of the key
  background->SetOpacity(active ? 1 : 0.3f);
  label->SetOpacity(active ? 1 : 0.3f);
  if (active) crossIcon->SetActive(false);
}

void Spaceman::Awake() {
  wordSearchWords->LoadWords();
  for (const Ref<Button>& button : keyboard->GetAllInSubtree<Button>(true)) {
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
  Tweens::StopInSubtree(*spacemanView->object);
  correctLetters = 0;
  lives = maxLives;
  fuelCounterImage->SetFill(1);
  starCounterImage->SetFill(0);
  for (const KeyboardKey& key : keys) key.SetButtonActive(true);
  SetUpWordToFindGroup();
  introView->Hide(false);
  resultsView->Hide(false);
  spacemanView->Show();
  figure->SetRotation(0);
  floater->SetLocalPosition({});
  Tweens::MoveLocalYTo(*floater, 24, 1.6f).With(Ease::InOutSine).Loop(-1, true);
  visit.Begin();
  interactionEnabled = true;
}

static bool SuitsSpaceman(const std::string& word) {
  return word.find_first_of("-' ") == std::string::npos && Chars::Length(word) >= 5 && Chars::Length(word) <= 8;
}

Task<void> Spaceman::GetWordToFind() {
  const Decimal age =
      Decimal::Parse(CurrentStateManager::GetJsonPropertyAs<std::string>(StateKeys::kelvraAge.In("spell"), "4"), 0);
  wordgames::WordTable candidates;
  if (age >= Decimal(kelvraAgeThreshold)) {
    const int nearest = co_await QuestionDAO::Instance->GetNearestConceptIdFromKelvraAge(age);
    for (int tries = 0; tries < 50 && candidates.empty(); ++tries) {
      const int conceptId = Random::Whole(std::max(5001, nearest - 10), std::max(5011, nearest) + 1);
      for (const Question& row : co_await QuestionDAO::Instance->GetQuestionsFromConceptId(conceptId, 1, 15))
        if (SuitsSpaceman(row.question)) candidates.emplace_back(row.question, "");
    }
  }
  if (candidates.empty()) {
    candidates = wordSearchWords->words;
    std::erase_if(candidates, [](const auto& entry) { return !SuitsSpaceman(entry.first); });
  }
  wordToFind.clear();
  if (candidates.empty()) co_return;
  const auto& [word, pictureName] = candidates[Random::Whole(0, int(candidates.size()))];
  wordToFind = Culture::Invariant().Lower(word);
  wordToFindImageName = pictureName;
}

void Spaceman::SetUpWordToFindGroup() {
  for (const auto& [text, letter] : std::exchange(lettersToFind, {})) Destroy(*text->object->Parent());
  for (char32_t letter : Chars::ToCodePoints(wordToFind))
    lettersToFind.emplace_back(Duplicate(*letterToFindTemplate)->GetInDirectChild<Text>(),
                               Chars::FromCodePoint(letter));
  wordToFindImage->object->Parent()->SetActive(!wordToFindImageName.empty());
  if (!wordToFindImageName.empty()) wordToFindImage->SetPicture(Assets::LoadPicture("WS/" + wordToFindImageName));
}

// --- Guessing

void Spaceman::KeyboardButtonOnClick(const KeyboardKey& key) {
  if (!interactionEnabled) return;
  key.SetButtonActive(false);
  const int before = correctLetters;
  for (const auto& [text, letter] : lettersToFind) {
    if (letter != key.label->GetText()) continue;
    ++correctLetters;
    text->SetText(letter);
    Tweens::ScaleTo(*text->object->Parent(), 1.2f, 0.15f).Loop(2, true);
  }
  if (correctLetters > before) return MarkLetterCorrect();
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
  FillSpacemanGauge(starCounterImage, float(correctLetters) / float(lettersToFind.size()));
  if (correctLetters < int(lettersToFind.size())) return;
  visit.AwardStars(maxStars, "Spaceman");
  Tweens::StopTweensOf(*figure);
  Tweens::RotateToWithoutWrapping(*figure, 720, 0.9f);
  step = EndWord("Success");
}

void Spaceman::MarkLetterIncorrect() {
  letterIncorrectSound->Play();
  exhaust->Play();
  Tweens::StopTweensOf(*figure);
  figure->SetRotation(0);
  Tweens::PunchRotation(*figure, 20, 0.7f, 5);
  FillSpacemanGauge(fuelCounterImage, float(--lives) / maxLives);
  if (lives == 0) step = EndWord("Failure");
}

// --- The end

Routine Spaceman::EndWord(std::string outcome) {
  interactionEnabled = false;
  co_await Seconds(1);
  ShowGameOver(outcome);
}

void Spaceman::EndGame() {
  if (interactionEnabled) ShowGameOver("Failure");
}

void Spaceman::ShowGameOver(const std::string& type) {
  interactionEnabled = false;
  Tweens::StopInSubtree(*spacemanView->object);
  spacemanView->Hide(false);
  resultsView->Show();
  Input::IgnorePressesFor(0.4);  // the buttons appear where the keys were
  spacemanGameOver->wordToFind = wordToFind;
  spacemanGameOver->starsEarned = maxStars;
  spacemanGameOver->UpdateDisplay(type);
}

Task<void> Spaceman::Quit() {
  visit.LogTime("spaceman");
  visit.AwardStars(0);
  co_await BadgeManager::UpdateBadgeProgress("SPACEMANSTARS");  // the child may leave before the results do this
  GameVisit::LoadGamesMenu();
}
