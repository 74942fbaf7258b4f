#include "app/developer/BaselineSimulator.h"

#include <fmt/format.h>

#include <algorithm>

#include "core/BuildSettings.h"
#include "core/helpers/StringExtensions.h"
#include "data/QuestionDAO.h"
#include "engine/values/Clock.h"
#include "engine/values/Decimal.h"
#include "engine/values/Log.h"
#include "scheduling/placement/AssessmentManager.h"
#include "state/SceneParameters.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(IterationInput)
COMPONENT(IterationResult)
COMPONENT(BaselineSimulator)

namespace simulator {

constexpr int questionsOfRound = 5;

static std::string Written(const Decimal& number) { return Culture(Culture::DeviceCultureCode()).FormatNumber(number); }

// Returns the concept that the placement would ask about at this age, if there's one left.
static Task<std::optional<Concept>> NextConceptAt(Decimal age, std::shared_ptr<AssessmentData> record) {
  const auto question = co_await AssessmentManager::GetNextAvailableQuestion(age, record);
  if (!question) co_return std::nullopt;
  co_return co_await QuestionDAO::Instance->GetConceptFromId(question->concept_id);
}

// Begins the next round with the concept for this age, if there's one left.
static Task<void> BeginRoundAt(Decimal age, std::shared_ptr<AssessmentData> record) {
  const std::optional<Concept> firstConcept = co_await NextConceptAt(age, record);
  if (!firstConcept) co_return;
  record->currentConceptId = firstConcept->id;
  record->iterationStartAge = firstConcept->kelvra_age.value_or(age);
}

}  // namespace simulator

void BaselineSimulator::Reset() {
  startResultRow->SetActive(false);
  endResultRow->SetActive(false);
  for (const Ref<SceneObject>& row : iterationsContainer->Children()) Destroy(row);
  iterationInputs.clear();
  results.clear();

  for (const Ref<TextField>& input : {chronologicalAgeInput, confidenceInput}) {
    input->SetText("");
    input->SetPressable(true);
  }
  // The tables app has no placement test.
  continueButton->SetInteractable(!BuildSettings::IsCurrentProduct(Constants::TABLES));
  recordButton->SetInteractable(false);
  resetButton->SetInteractable(false);
}

Task<void> BaselineSimulator::ProgressAssessment() {
  for (const Ref<CTAButton>& button : {continueButton, recordButton, resetButton}) button->SetInteractable(false);
  try {
    if (iterationInputs.empty()) co_await Begin();
    else co_await CompleteIteration();
    const bool isFinished = endResultRow->ActiveSelf();
    continueButton->SetInteractable(!isFinished);
  } catch (const std::exception& problem) {
    Log::Error("The simulated placement test can't continue: {}", problem.what());
  }
  resetButton->SetInteractable(true);
}

void BaselineSimulator::AddInputRow() {
  iterationInputs.push_back(Instantiate<IterationInput>(iterationInputTemplate, iterationsContainer.Get()));
}

Task<std::string> BaselineSimulator::FormatNextConceptIds(Decimal startAge, Record record) {
  const Decimal step = AssessmentManager::GetAssessmentParameters().ageStepSize;
  std::vector<std::string> ids;
  for (int i = 0; i < simulator::questionsOfRound; ++i) {
    const auto question = co_await AssessmentManager::GetNextAvailableQuestion(startAge + step * i, record);
    ids.push_back(question ? std::to_string(question->concept_id) : "–");
  }
  co_return "Next: [" + Chars::Join(ids, ", ") + "]";
}

Task<void> BaselineSimulator::Begin() {
  using simulator::Written;
  chronologicalAgeInput->SetPressable(false);
  confidenceInput->SetPressable(false);
  const Decimal age = Decimal::Parse(chronologicalAgeInput->GetText(), 0);
  const int confidence = std::clamp(ParseInt(confidenceInput->GetText()), 0, 5);

  const Decimal calculatedAge = AssessmentManager::CalculateInitialKelvraAge(age, confidence);
  co_await AssessmentManager::StartAssessment(age, confidence, "");
  totalIterations = AssessmentManager::GetMaxIterations(calculatedAge);
  const Decimal startAge = CurrentStateManager::GetAssessmentData(/*orNew=*/true)->iterationStartAge;
  const std::string nextConcepts = co_await FormatNextConceptIds(startAge, nullptr);

  const std::string ages = fmt::format("Age: {} => {}", Written(calculatedAge), Written(startAge));
  const std::string iterations = fmt::format("Iterations: {}", totalIterations);
  startAgeLabel->SetText(ages);
  initialQuestionsLabel->SetText(nextConcepts);
  totalIterationsLabel->SetText(iterations);
  startResultRow->SetActive(true);
  AddInputRow();
  results.push_back(fmt::format("Chronological Age: {}, Confidence: {}, {}, {}, {}", Written(age), confidence, ages,
                                nextConcepts, iterations));
}

// Records a round as if the child had answered every question correctly.
Task<void> BaselineSimulator::AddSimulatedAnswers(Record record) {
  const Decimal step = AssessmentManager::GetAssessmentParameters().ageStepSize;
  for (int i = 0; i < simulator::questionsOfRound; ++i) {
    const auto asked = co_await simulator::NextConceptAt(record->iterationStartAge + step * i, record);
    if (!asked) continue;
    record->answers.push_back({.correct = true,
                               .kelvraAge = asked->kelvra_age.value_or(0),
                               .timeTaken = 1,
                               .conceptId = asked->id,
                               .exerciseAttempt = 1});
    record->usedConceptIds.push_back(asked->id);
  }
}

// Records a round with this score, and begins the next one at the age that the score leads to.
Task<void> BaselineSimulator::SimulateRound(Record record, Decimal score, int rating) {
  record->iterationScores.push_back(std::clamp(score, Decimal(-1.2), Decimal(1.2)));
  record->iterationDifficultyRatings.push_back(rating);
  co_await AddSimulatedAnswers(record);
  const Decimal targetAge = record->iterationStartAge + score * AssessmentManager::GetMaxIterationStepSize();
  co_await simulator::BeginRoundAt(targetAge, record);
}

Task<void> BaselineSimulator::CompleteIteration() {
  using simulator::Written;
  const Ref<IterationInput> input = iterationInputs.back();
  input->iterationScoreInput->SetPressable(false);
  input->confidenceInput->SetPressable(false);
  const Decimal score = Decimal::Parse(input->iterationScoreInput->GetText(), 0);
  const int rating = std::clamp(ParseInt(input->confidenceInput->GetText()), 1, 5);

  const Record record = std::make_shared<AssessmentData>(*CurrentStateManager::GetAssessmentData(/*orNew=*/true));
  co_await SimulateRound(record, score, rating);

  // The child's rating changes the score afterwards, and with it the age.
  const Decimal ageBeforeRating = record->iterationStartAge;
  *record = AssessmentManager::UpdateLastIterationScore(*record, rating - 1);  // expects 0 to 4
  const Decimal ageAfterRating = record->iterationStartAge;
  const std::string nextConcepts = co_await FormatNextConceptIds(ageBeforeRating, record);
  CurrentStateManager::SetJsonProperty(StateKeys::assessmentData, *record);

  const auto row = Instantiate<IterationResult>(iterationResultTemplate, iterationsContainer.Get());
  const std::string ages = fmt::format("Next age: {} => {}", Written(ageBeforeRating), Written(ageAfterRating));
  row->iterationScore->SetText("Score: " + Written(record->iterationScores.back()));
  row->nextIterationAge->SetText(ages);
  results.push_back(fmt::format("Iteration Score: {}, Confidence: {}, {}, {}, Iteration: {}", Written(score), rating,
                                ages, nextConcepts, iterationInputs.size()));

  const bool isLastIteration = std::ssize(iterationInputs) >= totalIterations;
  if (isLastIteration) {
    co_await ShowFinalAge(record, score);
  } else {
    row->questions->SetText(nextConcepts);
    AddInputRow();
  }
}

Task<void> BaselineSimulator::ShowFinalAge(Record record, Decimal score) {
  const Decimal projectedAge = co_await ProjectFinalAge(record, score);
  const std::string finalAge = simulator::Written(projectedAge);
  finalAgeLabel->SetText(fmt::format("Calculated KelvraAge: {} using theoretical iteration score {}.", finalAge,
                                     simulator::Written(score)));
  results.back() += ", Final age: " + finalAge;
  endResultRow->SetActive(true);
  recordButton->SetInteractable(true);
}

// Calculates the final age as if there had been one more round with this score. Only the age in the middle of a round
// counts, so the other four are placeholders. The calculation skips repeated ages, so an extra 0.001 makes this one
// different from the ages of real concepts.
Task<Decimal> BaselineSimulator::ProjectFinalAge(Record record, Decimal score) {
  const Decimal middle = record->answers.at(record->answers.size() - 3).kelvraAge;
  const Decimal projected = middle + score * AssessmentManager::GetMaxIterationStepSize() + Decimal(0.001);
  record->iterationScores.push_back(score);
  for (const Decimal& age : {Decimal(0.01), Decimal(0.02), projected, Decimal(0.03), Decimal(0.04)})
    record->answers.push_back({.kelvraAge = age, .exerciseAttempt = 1});
  CurrentStateManager::SetJsonProperty(StateKeys::assessmentData, *record);
  co_return co_await AssessmentManager::CalculateFinalKelvraAge(/*theoriseNextIteration=*/false);
}

void BaselineSimulator::RecordResults() {
  Json lines = Json::List();
  for (const std::string& line : results) lines.Add(line);
  const std::string time = Culture::Invariant().FormatDate(Clock::Local(), "yyyy-MM-dd_HH-mm-ss");

  Json allResults =
      CurrentStateManager::GetJsonProperty<Json>("baselineSimulatorResults", productSection, Json::Object());
  allResults.Set(time, lines);
  CurrentStateManager::SetJsonProperty("baselineSimulatorResults", allResults, productSection);
  recordButton->SetInteractable(false);
}

void BaselineSimulator::Exit() { SceneParameters::LoadScene("MainMenu"); }
