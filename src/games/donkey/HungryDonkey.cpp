#include "games/donkey/HungryDonkey.h"

#include <algorithm>

#include "badges/BadgeManager.h"
#include "engine/values/Random.h"
#include "flow/overlays/LoadingIndicator.h"
#include "games/sums/NumberGameIntro.h"
#include "localisation/Format.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(HungryDonkey)

static int StoredDonkeyLevel() { return CurrentStateManager::GetJsonProperty("currentLevelHungryDonkey", "maths", 1); }

void HungryDonkey::Awake() {
  plots = soilGroup->Children();
  carrotSprites.clear();
  for (auto& bunch : carrotTemplates->Children()) carrotSprites.push_back(bunch->Get<Image>()->GetPicture());
}

void HungryDonkey::StartGame() {
  if (object->ActiveSelf()) return;
  object->SetActive(true);
  intro->Hide();
  SetUpWateringCan();
  level = std::clamp(StoredDonkeyLevel(), 1, highestLevel);
  questionNumber = 1;
  visit.Begin();
  GenerateQuestion();
}

void HungryDonkey::SetLevel(int newLevel) {
  level = std::clamp(newLevel, 1, highestLevel);
  CurrentStateManager::SetJsonProperty("currentLevelHungryDonkey", std::max(level, StoredDonkeyLevel()), "versioned");
}

// --- A question

int HungryDonkey::RandomTargetCarrots(int level, int questionNumber) {
  const int fives = level == highestLevel ? Random::Whole(3, 6) : level;
  const int ones = questionNumber < 3 ? Random::Whole(1, 3) : questionNumber == 3 ? 3 : Random::Whole(4, 6);
  return 5 * (fives - 1) + ones;
}

void HungryDonkey::GenerateQuestion() {
  carrotsEnabled = false;
  wellDone->Stop();
  naughtyRabbits->Stop();
  targetCarrots = RandomTargetCarrots(level, questionNumber);
  troughCarrots = 0;
  troughLabel->SetText(Terms::feedMe());
  SetQuestionText();
  // The clips are in English, so only play them if the text is, too. Countries without a translation also get English
  // text.
  if (ILocalizationManager::CurrentCulture().Code().contains("en")) SpeakRequest();
  PlantBunches();
}

void HungryDonkey::SetQuestionText() {
  questionLabel->SetText(targetCarrots == 1 ? Terms::feedMe1Carrot() : Format(Terms::feedMeXCarrots(), targetCarrots));
}

void HungryDonkey::SpeakRequest() {
  TweenSequence words(this);
  for (auto& word : {feedMe, numbers.at(targetCarrots - 1), targetCarrots == 1 ? carrotSpoken : carrotsSpoken})
    words.Call(this, [word] { word->Play(); }).Wait(word->clip ? float(word->clip.Length()) : 0);
  request = words;
}

void HungryDonkey::CompleteQuestion(bool questionAnswered) {
  carrotsEnabled = false;
  complaint.Stop();
  rabbitMovements.Stop();
  rabbit->object->SetActive(false);
  SinkBunches();
  if (questionAnswered) EarnStar();
  questionLabel->SetText(questionAnswered ? Terms::wellDoneNowWaterCarrots() : Terms::naughtyRabbits());
  (questionAnswered ? wellDone : naughtyRabbits)->Play();
  TweenSequence(this).Wait(questionAnswered ? 2 : 1).Call(this, [this] { OfferWateringCan(); });
}

void HungryDonkey::EarnStar() {
  starEarned->Play();
  if (++questionNumber > questionsPerLevel) {
    questionNumber = 1;
    SetLevel(level + 1);
  }
  visit.AwardStars(1, "HungryDonkey");
  GameVisit::AnimateAwardedStars(starModal, 1);
  Tweens::MoveLocalYTo(*waitingDonkey, waitingDonkey->LocalPosition().y + 40, 0.2f).Loop(6, true);
  TweenSequence(this).Wait(2).Append(Tweens::FadeTo(*starModal->canvasGroup, 0, 0.5f));
}

// --- Pausing and leaving

std::vector<Ref<AudioSource>> HungryDonkey::Sounds() const {
  return object->Find("AudioContainer")->GetAllInSubtree<AudioSource>();
}

void HungryDonkey::ConfirmQuit() {
  Tweens::PauseInSubtree(*object);
  for (auto& sound : Sounds()) sound->Pause();
  NumberGames::ShowStopPopup(*quitModal, Terms::titleQuitGame(), Terms::messageAreYouSureYouWantToQuit(), false,
                             {this, [this] { Quit(); }}, {this, [this] { Resume(); }});
}

void HungryDonkey::Resume() {
  Tweens::ResumeInSubtree(*object);
  for (auto& sound : Sounds()) sound->Resume();
}

Task<void> HungryDonkey::Quit() {
  if (std::exchange(isLeaving, true)) co_return;
  Tweens::StopInSubtree(*object);
  visit.LogTime("hungry_donkey");
  visit.AwardStars(0);
  if (LoadingIndicator::Instance) LoadingIndicator::Instance->Show();
  co_await BadgeManager::UpdateBadgeProgress("HUNGRYDONKEYSTARS");
  GameVisit::LoadGamesMenu();
}
