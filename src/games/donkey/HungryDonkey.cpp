#include "games/donkey/HungryDonkey.h"

#include <algorithm>

#include "badges/BadgeManager.h"
#include "engine/values/Random.h"
#include "flow/overlays/LoadingIndicator.h"
#include "games/shared/StopPopup.h"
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
  const bool isAlreadyPlaying = object->ActiveSelf();
  if (isAlreadyPlaying) return;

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
  const int bestLevel = std::max(level, StoredDonkeyLevel());
  CurrentStateManager::SetJsonProperty("currentLevelHungryDonkey", bestLevel, productSection);
}

// --- A question

// Level 1 asks for 1 to 5 carrots, level 2 for 6 to 10, and so on. The highest level asks for 11 to 25. Within such a
// group of five numbers, the questions of a level go from the lower to the higher ones.
int HungryDonkey::RandomTargetCarrots(int level, int questionNumber) {
  const int group = level == highestLevel ? Random::Whole(3, 6) : level;  // 3 to 5 at the highest level
  int numberInGroup = 3;
  if (questionNumber < 3) numberInGroup = Random::Whole(1, 3);  // 1 or 2
  if (questionNumber > 3) numberInGroup = Random::Whole(4, 6);  // 4 or 5
  return 5 * (group - 1) + numberInGroup;
}

// Countries without a translation also get English text.
static bool IsDonkeysTextEnglish() { return ILocalizationManager::CurrentCulture().Code().contains("en"); }

void HungryDonkey::GenerateQuestion() {
  carrotsEnabled = false;
  wellDone->Stop();
  naughtyRabbits->Stop();

  targetCarrots = RandomTargetCarrots(level, questionNumber);
  troughCarrots = 0;
  troughLabel->SetText(Terms::feedMe());
  SetQuestionText();

  if (IsDonkeysTextEnglish()) SpeakRequest();  // there are only English clips
  PlantBunches();
}

void HungryDonkey::SetQuestionText() {
  questionLabel->SetText(targetCarrots == 1 ? Terms::feedMe1Carrot() : Format(Terms::feedMeXCarrots(), targetCarrots));
}

void HungryDonkey::SpeakRequest() {
  const Ref<AudioSource> number = numbers.at(targetCarrots - 1);
  const Ref<AudioSource> noun = targetCarrots == 1 ? carrotSpoken : carrotsSpoken;
  TweenSequence words(this);
  for (const Ref<AudioSource>& word : {feedMe, number, noun}) {
    const float seconds = word->clip ? float(word->clip.Length()) : 0;
    words.Call(this, [word] { word->Play(); }).Wait(seconds);
  }
  request = words;
}

void HungryDonkey::CompleteQuestion(bool questionAnswered) {
  carrotsEnabled = false;
  complaint.Stop();
  rabbitMovements.Stop();
  rabbit->object->SetActive(false);
  SinkBunches();

  if (questionAnswered) {
    starEarned->Play();
    AdvanceLevel();  // before the child is saved together with the star
    visit.AwardStars(1, "HungryDonkey");
    ShowStar();
    Praise();
  } else {
    BlameRabbits();
  }
  const float pause = questionAnswered ? 2 : 1;  // the star is shown for two seconds
  TweenSequence(this).Wait(pause).Call(this, [this] { OfferWateringCan(); });
}

void HungryDonkey::Praise() {
  questionLabel->SetText(Terms::wellDoneNowWaterCarrots());
  constexpr float restOfLastNumber = 0.4f;  // long ones, such as "twenty-four", are still being spoken
  TweenSequence(this).Wait(restOfLastNumber).Call(this, [this] { wellDone->Play(); });
}

// They have eaten all carrots.
void HungryDonkey::BlameRabbits() {
  questionLabel->SetText(Terms::naughtyRabbits());
  naughtyRabbits->Play();
}

// Counts the question, and goes up a level after the last one.
void HungryDonkey::AdvanceLevel() {
  ++questionNumber;
  const bool isLevelComplete = questionNumber > questionsPerLevel;
  if (!isLevelComplete) return;
  questionNumber = 1;
  SetLevel(level + 1);
}

// The donkey jumps for joy while the star is shown.
void HungryDonkey::ShowStar() {
  GameVisit::AnimateAwardedStars(starModal, 1);
  const float topOfJump = waitingDonkey->LocalPosition().y + 40;
  Tweens::MoveLocalYTo(*waitingDonkey, topOfJump, 0.2f).Loop(6, /*pingPong=*/true);
  TweenSequence(this).Wait(2).Append(Tweens::FadeTo(*starModal->canvasGroup, 0, 0.5f));
}

// --- Pausing and leaving

std::vector<Ref<AudioSource>> HungryDonkey::Sounds() const { return audioContainer->GetAllInSubtree<AudioSource>(); }

void HungryDonkey::ConfirmQuit() {
  Tweens::PauseInSubtree(*object);
  for (auto& sound : Sounds()) sound->Pause();
  Games::ShowStopPopup(*quitModal, Terms::titleQuitGame(), Terms::messageAreYouSureYouWantToQuit(),
                       /*collectsStars=*/false, {this, [this] { Quit(); }}, {this, [this] { Resume(); }});
}

void HungryDonkey::Resume() {
  Tweens::ResumeInSubtree(*object);
  for (auto& sound : Sounds()) sound->Resume();
}

Task<void> HungryDonkey::Quit() {
  if (isLeaving) co_return;
  isLeaving = true;
  Tweens::StopInSubtree(*object);

  visit.LogTime("hungry_donkey");
  visit.RecordTime();
  if (LoadingIndicator::Instance) LoadingIndicator::Instance->Show();
  co_await BadgeManager::UpdateBadgeProgress("HUNGRYDONKEYSTARS");
  GameVisit::LoadGamesMenu();
}
