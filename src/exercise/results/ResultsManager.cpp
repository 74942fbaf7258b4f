#include "exercise/results/ResultsManager.h"

#include <algorithm>
#include <cmath>

#include "core/BuildSettings.h"
#include "core/Util.h"
#include "core/helpers/ValueExtensions.h"
#include "engine/tweens/Tween.h"
#include "engine/values/culture/Culture.h"
#include "exercise/ExerciseAssets.h"
#include "exercise/results/CorrectQuestions.h"
#include "flow/AppDelegate.h"
#include "flow/FlowConnections.h"
#include "localisation/Terms.h"
#include "network/AnalyticsManager.h"
#include "state/ExerciseNames.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/FinishedLesson.h"
#include "state/progress/StreakSaverManager.h"
#include "state/progress/WorkRecordManager.h"
#include "ui/buttons/ScopedButtonLoading.h"

COMPONENT(ResultsManager)

int ResultsManager::Points() const { return Correct() + SceneParameters::conceptStars; }
std::string ResultsManager::ProductIcon() { return Culture::Invariant().Lower(Util::GetProduct()) + "IconRight"; }

// The new stars are saved immediately, but the needle doesn't show them until they are collected.
static int StarsThisWeekWithout(int newStars) {
  return std::max(0, CurrentStateManager::GetJsonProperty(StateKeys::starsThisWeek) - newStars);
}

static void LogCompletedExercise(ExerciseKind exercise) {
  const bool isPartOfSignUp = exercise == ExerciseNames::sampleQuestions;
  if (isPartOfSignUp) AnalyticsManager::LogEvent("sign_up_view_text_entered", "sign_up_view", "Sample Questions");
  AnalyticsManager::LogEvent("exercise_completed", "exercise", exercise.Name());
}

Task<void> ResultsManager::ShowResults() {
  const ExerciseKind exercise = SceneParameters::exercise;
  ListenToButtons();
  noticeModal->object->SetActive(false);
  starOverlay->SetOpacity(0);
  starOverlay->catchesTouches = false;
  starModal->onStarsCollected.RemoveAllListeners();
  starModal->onStarsCollected.Add(this, [this] { ExtendStarCollection(); });
  LogCompletedExercise(exercise);

  responses = SceneParameters::responses;
  correctAnswers = QuestionsCorrectAtFirst(responses);
  markingParameters = Util::LoadJson<MarkingParameters>("MarkingParameters", BuildSettings::Instance->productId);
  SetLabelTexts();
  ShowPrize();

  const bool canImprove = Correct() < Total() && exercise != ExerciseNames::assessment;
  const bool canCollect = !canImprove || CollectStarsEnabled();  // one of the two must be possible, to leave the screen
  SetUpButtons(canCollect, canImprove);

  if (!BuildSettings::Instance->previewExtrasBuild) {
    ScopedButtonLoading loading(collectStars);
    co_await RecordExercise(canCollect);
  }
  sceneLoaded = true;
  if (responses.empty()) ExtendStarCollection();  // there was no exercise, so leave straight away
}

void ResultsManager::SetUpButtons(bool canCollect, bool canImprove) {
  using enum CTAButton::ButtonIcon;
  using enum CTAButton::ColourTheme;
  const std::string collectLabel =
      Points() == 1 ? Terms::buttonCollectMyKelvraStar() : Terms::buttonCollectMyKelvraStars();
  collectStars->Initialise(collectLabel, None, StarIcon, Custom, canCollect);
  // If the child can't collect the stars yet, this button is blue, because it's the only way to continue.
  improveScore->Initialise(Terms::buttonImproveMyScore(), None, Reset, canCollect ? Custom : Blue, canImprove);
}

// Also handles taps on disabled buttons, to show a notice that explains why they don't work.
void ResultsManager::ListenToButtons() {
  auto listen = [this](const Ref<CTAButton>& button, void (ResultsManager::*press)()) {
    ListenToPointer(*button->object, PointerKind::Click, this,
                    [this, press](const PointerEvent&) { (this->*press)(); });
  };
  listen(collectStars, &ResultsManager::CollectStarsPressed);
  listen(improveScore, &ResultsManager::ImproveScorePressed);
}

static std::string PraiseFor(int accuracy) {
  if (accuracy > 80) return Terms::titleResultsAmazingUser();
  if (accuracy > 70) return Terms::titleResultsGreatUser();
  if (accuracy > 55) return Terms::titleResultsSuperUser();
  if (accuracy > 25) return Terms::titleResultsGreatEffortUser();
  return Terms::titleResultsTryAgainUser();
}

void ResultsManager::SetLabelTexts() {
  const bool isNameless = BuildSettings::Instance->previewExtrasBuild;
  const float exactAccuracy = float(Correct() * 100) / float(std::max(Total(), 1));
  const int accuracy = int(std::nearbyint(exactAccuracy));  // rounds halves to even
  int seconds = 0;
  for (const QuestionResponse& response : responses) seconds += response.timeTaken;

  performanceHeader->SetText(FormatWithName(PraiseFor(accuracy), isNameless ? "" : UserManager::NameInPraise()));
  labelAccuracy->SetText(fmt::format("{}%", accuracy));
  labelPoints->SetText(std::to_string(Points()));
  labelScore->SetText(fmt::format("{} / {}", Correct(), Total()));
  labelTime->SetText(Format(Terms::labelShortSeconds(), seconds));
  trophyName->SetText(isNameless ? "" : UserManager::NameOnTrophy());
  trophyScore->SetText(std::to_string(Points()));
}

// The cup is only gold if everything is right. With less than half right, nobody cheers, but a seedling grows.
void ResultsManager::ShowPrize() {
  const bool isAllCorrect = Correct() == Total();
  const bool isHalfCorrect = 2 * Correct() >= Total();
  std::string picture = "seedling";
  if (isAllCorrect) picture = "trophy";
  else if (isHalfCorrect) picture = "silverCup";
  character->SetCheering(isHalfCorrect);
  confetti->SetActive(isHalfCorrect);
  prize->SetPicture(Assets::LoadPicture(picture));

  if (!isHalfCorrect) {
    prize->object->SetScale(0.3f);
    Tweens::ScaleTo(*prize->object, 1, 2);
  }
}

Task<void> ResultsManager::RecordExercise(bool canCollect) {
  if (responses.empty()) co_return;
  FinishedLesson::Forget();

  StreakSaverManager::RecordExercise(/*onePerDay=*/true);
  co_await WorkRecordManager::RecordExerciseAttempt();
  if (canCollect) {  // if not, the exercise only counts once the child has improved their score
    int topic = SceneParameters::conceptId;
    if (topic <= 0) topic = responses[0].question ? responses[0].question->concept_id : 0;
    co_await WorkRecordManager::RecordExerciseInWorkRecords(SceneParameters::exercise, Points(), responses,
                                                            correctAnswers, topic);
  }
  WorkRecordManager::SaveLastWorkTime();

  // Prepare the gauge before sending the child's progress to the backend, which can take a while.
  starModal->SetActiveWithoutUpdate();
  starModal->PointNeedleAtStarsValue(StarsThisWeekWithout(canCollect ? Points() : 0));
  if (canCollect) {
    if (AppDelegate::Instance) co_await AppDelegate::Instance->UpdateStudentInDatabaseAndOnServerAsync();
    SceneParameters::preImprovingScoreQuestionResponses = responses;
  }
  fanfareSound->Play();
}

// --- Can the child collect the stars?

bool ResultsManager::CollectStarsEnabled() const {
  if (BuildSettings::Instance->enableCollectStars || BuildSettings::Instance->previewExtrasBuild) return true;
  const ExerciseKind exercise = SceneParameters::exercise;
  if (exercise == ExerciseNames::trickyQuestions || exercise == ExerciseNames::assessment) return true;
  if (exercise == ExerciseNames::sampleQuestions) return Correct() > 0;
  if (exercise.IsCustom()) return float(Correct()) / float(Total()) > 0.7f;
  return Correct() >= 1 && Total() - Correct() <= AllowedMistakes();
}

// Not used for custom exercises, which need more than 70 % of right answers instead.
int ResultsManager::AllowedMistakes() const {
  const ExerciseKind exercise = SceneParameters::exercise;
  const MarkingParameters& marking = markingParameters;
  if (exercise == ExerciseNames::revise || exercise == "lessonIndex") return marking.allowedIncorrectRevise;
  const bool isExtra = exercise.IsAssignment() || exercise.IsWords() || exercise == ExerciseNames::powerUp ||
                       exercise == ExerciseNames::learn;
  if (!isExtra) return marking.allowedIncorrect;

  const bool isAboutNumbers =
      BuildSettings::IsCurrentProduct(Constants::MATHS) || BuildSettings::IsCurrentProduct(Constants::TABLES);
  if (isAboutNumbers) return marking.allowedIncorrectAddedExtras;

  // In english and spelling, the number of questions counts, too: 10 questions allow 4 mistakes.
  constexpr float allowedFraction = 0.35f;
  const int allowedForLength = int(float(Total()) * allowedFraction) + 1;
  return ToRange(allowedForLength, marking.allowedIncorrect, marking.allowedIncorrectAddedExtras);
}

// --- The two buttons

void ResultsManager::ShowNotice(const std::string& title, Callback<> onContinue) {
  noticeModal->ShowPopup({.title = title,
                          .primaryLabel = Terms::buttonContinue(),
                          .icon = ProductIcon(),
                          .primaryRightIcon = CTAButton::ButtonIcon::ArrowRight,
                          .primaryButtonOnClick = onContinue});
}

void ResultsManager::CollectStarsPressed() {
  if (!sceneLoaded) return;
  if (BuildSettings::Instance->previewExtrasBuild) return ReleaseExerciseAssets();  // it has no main menu to go to
  if (collectStars->Interactable()) CollectStars();
  else ShowNotice(Terms::messageImproveYourScore());
}

void ResultsManager::ImproveScorePressed() {
  if (!sceneLoaded) return;

  const int mistakes = Total() - Correct();
  std::string title;
  if (mistakes == 0) title = Terms::messagePerfectScore();
  else if (mistakes == 1) title = Terms::messageTryQuestionAgain();
  else title = Format(Terms::messageTryQuestionsAgain(), mistakes);
  auto playAgain = [mistakes] {
    if (mistakes > 0) SceneParameters::LoadSceneWithExistingParameters("Questions");
  };
  ShowNotice(title, {this, playAgain});
}

void ResultsManager::CollectStars() {
  sceneLoaded = false;  // disables both buttons
  WorkRecordManager::FinaliseWorkRecordExercises();
  if (Points() == 0) return ExtendStarCollection();

  if (SceneParameters::exercise == ExerciseNames::sampleQuestions)
    AnalyticsManager::LogEvent("sample_questions_stars_collect");
  starModal->PointNeedleAtStarsValue(StarsThisWeekWithout(Points()));
  starOverlay->catchesTouches = true;
  auto setOpacity = [this](float opacity) { starOverlay->SetOpacity(opacity); };
  auto addStars = [this] { starModal->AddStarsToGaugeOrHUD(Points(), /*starsAlreadyAdded=*/true, /*speedFactor=*/1); };
  Tweens::Number(*starOverlay, 0, 1, 0.5f, setOpacity).Then(this, addStars);
}

// --- Leaving

void ResultsManager::ExtendStarCollection() {
  ReleaseExerciseAssets();
  const bool isSigningUp =
      SceneParameters::exercise == ExerciseNames::sampleQuestions && AppHooks::SignUpViewIsRequired();
  if (isSigningUp) {
    AppHooks::ShowNextSignUpViewIfRequired();
    AnalyticsManager::LogEvent("sign_up_next_button_pressed", "sign_up_view", "Sample Questions");
    return;
  }
  SceneParameters::LoadScene("MainMenu", {.viewToShow = SceneParameters::viewToShow});
}
