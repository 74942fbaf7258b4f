#include "games/challenge/SixtySecondChallengeResults.h"

#include <cmath>

#include "badges/BadgeManager.h"
#include "core/BuildSettings.h"
#include "flow/AppDelegate.h"
#include "games/shared/GameVisit.h"
#include "localisation/Format.h"
#include "localisation/Terms.h"
#include "network/AnalyticsManager.h"
#include "state/ExerciseNames.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "state/progress/StreakSaverManager.h"
#include "state/progress/WorkRecordManager.h"

COMPONENT(SixtySecondChallengeResults)

bool SixtySecondChallengeResults::CanCollectStars() const {
  return BuildSettings::Instance->enableCollectStars || score.starsEarned > 0;
}

Task<void> SixtySecondChallengeResults::UpdateResults(ChallengeScore result) {
  score = result;
  targetGauge->canvasGroup->SetOpacity(0);
  confetti->SetActive(score.starsEarned > 0);
  UpdateTexts();
  UpdateButtons();

  SetButtonsInteractable(false);
  if (CanCollectStars()) co_await Record();  // without a star, the game doesn't count as practice
  SetButtonsInteractable(true);

  fanfareSound->Play();
  AnalyticsManager::LogEvent("exercise_completed", "exercise", SceneParameters::exercise.Name());
}

static std::string ChallengeResultsHeader(int stars, int accuracy) {
  if (stars == 0) return Terms::titleResultsTryAgainUser();
  if (accuracy > 80) return Terms::titleResultsAmazingUser();
  if (accuracy > 70) return Terms::titleResultsGreatUser();
  if (accuracy > 55) return Terms::titleResultsSuperUser();
  return Terms::titleResultsGreatEffortUser();
}

void SixtySecondChallengeResults::UpdateTexts() {
  const int answered = score.totalQuestionsAnswered;
  const int correct = score.totalAnswersCorrect;
  const int accuracy = int(std::nearbyint(float(correct * 100) / float(std::max(1, answered))));  // in percent
  const std::string header = ChallengeResultsHeader(score.starsEarned, accuracy);
  performanceHeader->SetText(FormatWithName(header, UserManager::NameInPraise()));
  labelAccuracy->SetText(fmt::format("{}%", accuracy));
  labelScore->SetText(fmt::format("{} / {}", correct, answered));
  labelPoints->SetText(std::to_string(score.starsEarned));

  trophyName->SetText(UserManager::NameOnTrophy());
  trophyScore->SetText(std::to_string(score.starsEarned));
}

void SixtySecondChallengeResults::UpdateButtons() {
  using Icon = CTAButton::ButtonIcon;
  using enum CTAButton::ColourTheme;
  if (!CanCollectStars()) {
    playAgain->Initialise(Terms::buttonPlayAgain(), Icon::None, Icon::Reset, Blue);
    collectStars->Initialise(Terms::buttonGoBackToLearningZone(), Icon::None, Icon::ArrowRight, White);
    return;
  }

  const std::string collectLabel =
      score.starsEarned == 1 ? Terms::buttonCollectMyKelvraStar() : Terms::buttonCollectMyKelvraStars();
  playAgain->Initialise(Terms::buttonPlayAgain(), Icon::None, Icon::Reset, White);
  collectStars->Initialise(collectLabel, Icon::None, Icon::StarIcon, Blue);
}

void SixtySecondChallengeResults::SetButtonsInteractable(bool on) {
  collectStars->SetInteractable(on);
  playAgain->SetInteractable(on);
}

// Records the exercise. The work records expect a list of questions, so this passes one for each of the twelve numbers,
// with the count as its question number.
Task<void> SixtySecondChallengeResults::Record() {
  StreakSaverManager::RecordExercise(/*onePerDay=*/true);  // counts towards the next streak saver, like other exercises

  std::vector<QuestionResponse> answered;
  for (int count : score.questionsAnswered) answered.push_back({.question = Question{.question_number = count}});
  std::vector<Question> correct;
  for (int count : score.answersCorrect) correct.push_back({.question_number = count});
  co_await WorkRecordManager::RecordExerciseInWorkRecords(ExerciseNames::challenge, score.starsEarned, answered,
                                                          correct, /*topic=*/0);
  AppDelegate::Instance->UpdateStudentInDatabaseAndOnServer();
}

Task<void> SixtySecondChallengeResults::CollectStars() {
  SetButtonsInteractable(false);
  co_await GameVisit::AnimateAwardedStars(targetGauge, score.starsEarned);
  co_await BadgeManager::UpdateBadgeProgress("SIXTYSECONDHIGHSCORE");
}

Task<void> SixtySecondChallengeResults::CollectStarsPressed() {
  if (!CanCollectStars()) co_return OfferAnotherTry();
  co_await CollectStars();
  LoadMainMenu();
}

Task<void> SixtySecondChallengeResults::PlayAgainPressed() {
  co_await CollectStars();
  introView->Show(/*animated=*/false);
  object->Get<View>()->Hide();
}

void SixtySecondChallengeResults::LoadMainMenu() { SceneParameters::LoadScene("MainMenu"); }

void SixtySecondChallengeResults::OfferAnotherTry() {
  choiceModal->ShowPopup({.title = Terms::titleLetsTryThisChallengeAgain(),
                          .primaryLabel = Terms::buttonGoBackToLearningZone(),
                          .secondaryLabel = Terms::buttonPlayAgain(),
                          .icon = tablesIcon,
                          .primaryRightIcon = CTAButton::ButtonIcon::ArrowRight,
                          .secondaryRightIcon = CTAButton::ButtonIcon::Reset,
                          .primaryColour = CTAButton::ColourTheme::White,
                          .secondaryColour = CTAButton::ColourTheme::Blue,
                          .primaryButtonOnClick = {this, [this] { LoadMainMenu(); }},
                          .secondaryButtonOnClick = {this, [this] { PlayAgainPressed(); }}});
}
