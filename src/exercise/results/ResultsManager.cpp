#include "exercise/results/ResultsManager.h"

#include <algorithm>
#include <cmath>

#include "core/BuildSettings.h"
#include "core/Util.h"
#include "core/content/AssetManager.h"
#include "core/helpers/ValueExtensions.h"
#include "engine/tweens/Tween.h"
#include "engine/values/culture/Culture.h"
#include "flow/AppDelegate.h"
#include "flow/FlowConnections.h"
#include "localisation/Terms.h"
#include "network/AnalyticsManager.h"
#include "scheduling/placement/AssessmentManager.h"
#include "state/ExerciseNames.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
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

Task<void> ResultsManager::ShowResults() {
  ListenToButtons();
  noticeModal->object->SetActive(false);
  starOverlay->SetOpacity(0);
  starOverlay->catchesTouches = false;
  starModal->onStarsCollected.RemoveAllListeners();
  starModal->onStarsCollected.Add(this, [this] { ExtendStarCollection(); });
  const ExerciseKind exercise = SceneParameters::exercise;
  if (exercise == ExerciseNames::sampleQuestions)
    AnalyticsManager::LogEvent("sign_up_view_text_entered", "sign_up_view", "Sample Questions");
  AnalyticsManager::LogEvent("exercise_completed", "exercise", exercise.Name());

  responses = SceneParameters::responses;
  for (const QuestionResponse& response : responses)
    if (response.IsCorrectOnFirstAttempt() && response.question) correctAnswers.push_back(*response.question);
  markingParameters = Util::LoadJson<MarkingParameters>("MarkingParameters", BuildSettings::Instance->productId);
  SetLabelTexts();
  ShowPrize();

  bool canImprove = Correct() < Total() && exercise != ExerciseNames::assessment;
  bool canCollect = !canImprove || CollectStarsEnabled();
  using Icon = CTAButton::ButtonIcon;
  collectStars->Initialise(Points() == 1 ? Terms::buttonCollectMyKelvraStar() : Terms::buttonCollectMyKelvraStars(),
                           Icon::None, Icon::StarIcon, CTAButton::ColourTheme::Custom, canCollect);
  // If the child can't collect the stars yet, this button is blue, because it's the only way to continue.
  const auto improveTheme = canCollect ? CTAButton::ColourTheme::Custom : CTAButton::ColourTheme::Blue;
  improveScore->Initialise(Terms::buttonImproveMyScore(), Icon::None, Icon::Reset, improveTheme, canImprove);
  if (!BuildSettings::Instance->previewExtrasBuild) {
    ScopedButtonLoading loading(collectStars);
    co_await RecordExercise(canCollect);
  }
  sceneLoaded = true;
  if (responses.empty()) starModal->onStarsCollected.Call();  // there was no exercise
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

void ResultsManager::SetLabelTexts() {
  int accuracy = int(std::nearbyint(float(Correct() * 100) / float(std::max(Total(), 1))));  // rounds halves to even
  std::string header = accuracy > 80   ? Terms::titleResultsAmazingUser()
                       : accuracy > 70 ? Terms::titleResultsGreatUser()
                       : accuracy > 55 ? Terms::titleResultsSuperUser()
                       : accuracy > 25 ? Terms::titleResultsGreatEffortUser()
                                       : Terms::titleResultsTryAgainUser();
  const bool isNameless = BuildSettings::Instance->previewExtrasBuild;

  int seconds = 0;
  for (const QuestionResponse& response : responses) seconds += response.timeTaken;
  performanceHeader->SetText(FormatWithName(header, isNameless ? "" : UserManager::NameInPraise()));
  labelAccuracy->SetText(fmt::format("{}%", accuracy));
  labelPoints->SetText(std::to_string(Points()));
  labelScore->SetText(fmt::format("{} / {}", Correct(), Total()));
  labelTime->SetText(Format(Terms::labelShortSeconds(), seconds));
  trophyName->SetText(isNameless ? "" : UserManager::NameOnTrophy());
  trophyScore->SetText(std::to_string(Points()));
}

// The cup is only gold if everything is right. With less than half right, nobody cheers, but a seedling grows.
void ResultsManager::ShowPrize() {
  const bool isHalfCorrect = 2 * Correct() >= Total();
  character->SetCheering(isHalfCorrect);
  confetti->SetActive(isHalfCorrect);
  prize->SetPicture(Assets::LoadPicture(Correct() == Total() ? "trophy" : isHalfCorrect ? "silverCup" : "seedling"));
  if (isHalfCorrect) return;
  prize->object->SetScale(0.3f);
  Tweens::ScaleTo(*prize->object, 1, 2);
}

Task<void> ResultsManager::RecordExercise(bool canCollect) {
  if (responses.empty()) co_return;
  StreakSaverManager::RecordExercise(true);
  co_await WorkRecordManager::RecordExerciseAttempt();
  if (canCollect) {
    int topic = SceneParameters::conceptId;
    if (topic <= 0) topic = responses[0].question ? responses[0].question->concept_id : 0;
    co_await WorkRecordManager::RecordExerciseInWorkRecords(SceneParameters::exercise, Points(), responses,
                                                            correctAnswers, topic);
  }
  WorkRecordManager::SaveLastWorkTime();
  // Prepare the gauge before waiting for the backend, which can take a while.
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
  auto isOneOf = [&](std::initializer_list<ExerciseKind> kinds) { return std::ranges::count(kinds, exercise) > 0; };
  if (isOneOf({"trickyQuestions", "assessment"})) return true;
  if (exercise == ExerciseNames::sampleQuestions) return Correct() > 0;
  if (exercise.IsCustom()) return float(Correct()) / float(Total()) > 0.7f;

  const MarkingParameters& marking = markingParameters;
  int allowed = marking.allowedIncorrect;
  if (isOneOf({"revise", "lessonIndex"})) {
    allowed = marking.allowedIncorrectRevise;
  } else if (isOneOf({"powerUp", "addedExtra", "words", "learn", "addedExtraQuestionOnly", "addedExtraTest",
                      "wordsTest"})) {
    bool isNumbers = BuildSettings::Instance->productId % 2 == 1;
    allowed = isNumbers ? marking.allowedIncorrectAddedExtras
                        : ToRange(int(float(Total()) * 0.35f) + 1, marking.allowedIncorrect,
                                  marking.allowedIncorrectAddedExtras);
  }
  return Correct() >= 1 && Total() - Correct() <= allowed;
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
  if (BuildSettings::Instance->previewExtrasBuild) ReleaseExerciseAssets();
  else if (collectStars->Interactable()) CollectStars();
  else ShowNotice(Terms::messageImproveYourScore());
}

void ResultsManager::ImproveScorePressed() {
  if (!sceneLoaded) return;
  int missing = Total() - Correct();
  std::string title = missing == 0   ? Terms::messagePerfectScore()
                      : missing == 1 ? Terms::messageTryQuestionAgain()
                                     : Format(Terms::messageTryQuestionsAgain(), missing);
  ShowNotice(title, {this, [missing] {
                       if (missing > 0) SceneParameters::LoadSceneWithExistingParameters("Questions");
                     }});
}

void ResultsManager::CollectStars() {
  sceneLoaded = false;  // disables both buttons
  WorkRecordManager::FinaliseWorkRecordExercises();
  if (Points() == 0) {
    starModal->onStarsCollected.Call();
    return;
  }
  if (SceneParameters::exercise == ExerciseNames::sampleQuestions)
    AnalyticsManager::LogEvent("sample_questions_stars_collect");
  starModal->PointNeedleAtStarsValue(StarsThisWeekWithout(Points()));
  starOverlay->catchesTouches = true;
  Tweens::Number(*starOverlay, 0, 1, 0.5f, [this](float opacity) {
    starOverlay->SetOpacity(opacity);
  }).Then(this, [this] { starModal->AddStarsToGaugeOrHUD(Points(), true, 1); });
}

// --- Leaving

void ResultsManager::ReleaseExerciseAssets() {
  AssessmentManager::ClearConceptCache();
  AssetManager::ReleaseQuestionSprites();
  AssetManager::ReleaseQuestionAudio();
}

void ResultsManager::ExtendStarCollection() {
  ReleaseExerciseAssets();
  if (SceneParameters::exercise == ExerciseNames::sampleQuestions && AppHooks::SignUpViewIsRequired()) {
    AppHooks::ShowNextSignUpViewIfRequired();
    AnalyticsManager::LogEvent("sign_up_next_button_pressed", "sign_up_view", "Sample Questions");
    return;
  }
  SceneParameters::LoadScene("MainMenu", {.viewToShow = SceneParameters::viewToShow});
}
