#include <cmath>

#include "SchedulingFixture.h"

namespace {

// A child who knows most answers below their ability.
struct SimulatedChild {
  double ability, age;

  AssessmentResponse Answer(const AverageResponse& difficulty) const {
    const double yearsAhead = ability - difficulty.kelvraAge.ToDouble();
    const double probability = 1 / (1 + std::exp(-4 * yearsAhead));
    const double seconds = std::clamp(20 - 5 * yearsAhead, 5.0, 50.0);
    return {.correct = Random::Fraction() < probability,
            .kelvraAge = difficulty.kelvraAge,
            .timeTaken = Decimal(int(seconds)),
            .conceptId = difficulty.conceptId};
  }
};

class Placement : public SchedulingFixture {
 protected:
  std::shared_ptr<AssessmentData> record;

  static AverageResponse DifficultyOf(int conceptId) {
    const std::vector<AverageResponse> difficulties = *Finish(AssessmentManager::GetConceptDifficulties());
    return *std::ranges::find(difficulties, conceptId, &AverageResponse::conceptId);
  }

  void PlayRound(const SimulatedChild& child, std::optional<Question> question) {
    const int plannedCount = int(AssessmentManager::MakeIterationQuestions(*question).size());
    for (int askedCount = 1; question; ++askedCount) {
      record->answers.push_back(child.Answer(DifficultyOf(question->concept_id)));
      question = Finish(AssessmentManager::Advance(record, question->concept_id, askedCount, plannedCount));
    }
  }

  // Plays the whole placement test, and returns the learning age that it finds.
  double Place(const SimulatedChild& child) {
    CurrentStateManager::RemoveJsonProperty("assessmentData", productSection);
    const Decimal age = Decimal(child.age).Round(2);
    const auto firstQuestion = Finish(AssessmentManager::StartAssessment(age, /*confidence=*/3, "id"));
    record = std::make_shared<AssessmentData>(*CurrentStateManager::GetAssessmentData());
    PlayRound(child, *firstQuestion);
    for (int round = 1; round < AssessmentManager::GetMaxIterations(); ++round) {
      const auto exercise = Schedule("assessment");
      PlayRound(child, exercise.questions.at(0));
    }
    return CurrentStateManager::GetJsonProperty(StateKeys::kelvraAge).ToDouble();
  }
};

}  // namespace

// The simulated children are ahead of their age, behind it, or exactly there.
TEST_F(Placement, FindsTheAbilityOfSimulatedChildren) {
  constexpr int childrenOfEachKind = 4;
  usesShippedContent = true;
  for (const char* name : {"maths", "english", "spell"}) {
    SignIn(name);
    fmt::print("{:8} ability  found (behind, at, ahead of their age)  mean miss\n", name);
    for (int ability = 5; ability <= 12; ++ability) {
      double meanMiss = 0;
      std::string meanResults;
      for (const double yearsAhead : {-1.0, 0.0, 1.0}) {
        double sum = 0;
        for (int i = 0; i < childrenOfEachKind; ++i) {
          const double learningAge = Place({.ability = double(ability), .age = ability - yearsAhead});
          sum += learningAge;
          meanMiss += std::abs(learningAge - ability) / (3 * childrenOfEachKind);
        }
        meanResults += fmt::format("{:7.2f}", sum / childrenOfEachKind);
      }
      fmt::print("{:>16} {}   {:20.2f}\n", ability, meanResults, meanMiss);
      EXPECT_LT(meanMiss, 1) << name << " at " << ability;
    }
  }
}
