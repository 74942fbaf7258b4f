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
    co_await (iterationInputs.empty() ? Begin() : CompleteIteration());
    continueButton->SetInteractable(!endResultRow->ActiveSelf());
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
  for (const Ref<TextField>& input : {chronologicalAgeInput, confidenceInput}) input->SetPressable(false);
  const Decimal age = Decimal::Parse(chronologicalAgeInput->GetText(), 0);
  const int confidence = std::clamp(ParseInt(confidenceInput->GetText()), 0, 5);
  const Decimal startAge = AssessmentManager::CalculateInitialKelvraAge(age, confidence);
  co_await AssessmentManager::StartAssessment(age, confidence, "");
  totalIterations = AssessmentManager::GetMaxIterations(startAge);
  const Decimal start = CurrentStateManager::GetAssessmentData(true)->iterationStartAge;
  const std::string next = co_await FormatNextConceptIds(start, nullptr);

  startAgeLabel->SetText(fmt::format("Age: {} => {}", Written(startAge), Written(start)));
  initialQuestionsLabel->SetText(next);
  totalIterationsLabel->SetText(fmt::format("Iterations: {}", totalIterations));
  startResultRow->SetActive(true);
  AddInputRow();
  results.push_back(fmt::format("Chronological Age: {}, Confidence: {}, {}, {}, {}", Written(age), confidence,
                                startAgeLabel->GetText(), next, totalIterationsLabel->GetText()));
}

// Records a round as if the child had answered every question correctly.
Task<void> BaselineSimulator::AddSimulatedAnswers(Record record) {
  const Decimal step = AssessmentManager::GetAssessmentParameters().ageStepSize;
  for (int i = 0; i < simulator::questionsOfRound; ++i) {
    const auto asked = co_await simulator::NextConceptAt(record->iterationStartAge + step * i, record);
    if (!asked) continue;
    record->answers.push_back({true, asked->kelvra_age.value_or(0), 1, asked->id, false, 1});
    record->usedConceptIds.push_back(asked->id);
  }
}

Task<void> BaselineSimulator::CompleteIteration() {
  using simulator::Written;
  const Ref<IterationInput> input = iterationInputs.back();
  for (const Ref<TextField>& field : {input->iterationScoreInput, input->confidenceInput}) field->SetPressable(false);
  const Decimal score = Decimal::Parse(input->iterationScoreInput->GetText(), 0);
  const int rating = std::clamp(ParseInt(input->confidenceInput->GetText()), 1, 5);

  const Record record = std::make_shared<AssessmentData>(*CurrentStateManager::GetAssessmentData(true));
  record->iterationScores.push_back(std::clamp(score, Decimal(-1.2), Decimal(1.2)));
  record->iterationDifficultyRatings.push_back(rating);
  co_await AddSimulatedAnswers(record);
  const Decimal target = record->iterationStartAge + score * AssessmentManager::GetMaxIterationStepSize();
  if (const auto first = co_await simulator::NextConceptAt(target, record)) {
    record->currentConceptId = first->id;
    record->iterationStartAge = first->kelvra_age.value_or(target);
  }
  const Decimal nextAge = record->iterationStartAge;
  *record = AssessmentManager::UpdateLastIterationScore(*record, rating - 1);
  const std::string next = co_await FormatNextConceptIds(nextAge, record);
  CurrentStateManager::SetJsonProperty(StateKeys::assessmentData, *record);

  const auto row = Instantiate<IterationResult>(iterationResultTemplate, iterationsContainer.Get());
  row->iterationScore->SetText("Score: " + Written(record->iterationScores.back()));
  row->nextIterationAge->SetText(
      fmt::format("Next age: {} => {}", Written(nextAge), Written(record->iterationStartAge)));
  results.push_back(fmt::format("Iteration Score: {}, Confidence: {}, {}, {}, Iteration: {}", Written(score), rating,
                                row->nextIterationAge->GetText(), next, iterationInputs.size()));
  if (std::ssize(iterationInputs) < totalIterations) {
    row->questions->SetText(next);
    co_return AddInputRow();
  }

  const std::string finalAge = Written(co_await ProjectFinalAge(record, score));
  finalAgeLabel->SetText(
      fmt::format("Calculated KelvraAge: {} using theoretical iteration score {}.", finalAge, Written(score)));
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
  co_return co_await AssessmentManager::CalculateFinalKelvraAge(false);
}

void BaselineSimulator::RecordResults() {
  Json lines = Json::List();
  for (const std::string& line : results) lines.Add(line);
  Json all = CurrentStateManager::GetJsonProperty<Json>("baselineSimulatorResults", "versioned", Json::Object());
  all.Set(Chars::ReplaceAll(Culture::Invariant().FormatDate(Clock::Local(), "yyyy-MM-dd HH-mm-ss"), " ", "_"), lines);
  CurrentStateManager::SetJsonProperty("baselineSimulatorResults", all, "versioned");
  recordButton->SetInteractable(false);
}

void BaselineSimulator::Exit() { SceneParameters::LoadScene("MainMenu"); }
