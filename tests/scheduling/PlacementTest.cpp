#include <cmath>

#include "SchedulingFixture.h"

namespace {

// A child who knows most answers below their ability.
struct SimulatedChild {
  double ability, age;

  AssessmentResponse Answer(const AverageResponse& learned) const {
    double ahead = ability - learned.kelvraAge.ToDouble();
    bool knows = Random::Fraction() < 1 / (1 + std::exp(-4 * ahead));
    return {.correct = knows,
            .kelvraAge = learned.kelvraAge,
            .timeTaken = Decimal(int(std::clamp(20 - 5 * ahead, 5.0, 50.0))),
            .conceptId = learned.conceptId};
  }
};

class Placement : public SchedulingFixture {
 protected:
  std::shared_ptr<AssessmentData> record;
  std::vector<int> asked;

  static Decimal AgeOf(int conceptId) { return *Now(QuestionDAO::Instance->GetConceptFromId(conceptId))->kelvra_age; }
  static AverageResponse Difficulty(int conceptId) {
    auto all = *Finish(AssessmentManager::GetConceptDifficulties());
    return *std::ranges::find(all, conceptId, &AverageResponse::conceptId);
  }

  void PlayRound(const SimulatedChild& child, std::optional<Question> question) {
    const int length = int(AssessmentManager::MakeIterationQuestions(*question).size());
    for (int position = 1; question; ++position) {
      asked.push_back(question->concept_id);
      record->answers.push_back(child.Answer(Difficulty(question->concept_id)));
      question = Finish(AssessmentManager::Advance(record, question->concept_id, position, length));
    }
  }

  double Place(const SimulatedChild& child) {
    asked.clear();
    CurrentStateManager::RemoveJsonProperty("assessmentData", "versioned");
    auto first = Finish(AssessmentManager::StartAssessment(Decimal(child.age).Round(2), 3, "id"));
    record = std::make_shared<AssessmentData>(*CurrentStateManager::GetAssessmentData());
    PlayRound(child, *first);
    for (int round = 1; round < AssessmentManager::GetMaxIterations(); ++round) {
      auto exercise = Schedule("assessment");
      PlayRound(child, exercise.questions.at(0));
    }
    return CurrentStateManager::GetJsonProperty(StateKeys::kelvraAge).ToDouble();
  }
};

}  // namespace

// The simulated children are ahead of their age, behind it, or exactly there.
TEST_F(Placement, FindsTheAbilityOfSimulatedChildren) {
  constexpr int children = 4;
  usesShippedContent = true;
  for (const char* name : {"maths", "english", "spell"}) {
    SignIn(name);
    fmt::print("{:8} ability  found (behind, at, ahead of their age)  mean miss\n", name);
    for (int ability = 5; ability <= 12; ++ability) {
      double miss = 0;
      std::string found;
      for (double ahead : {-1.0, 0.0, 1.0}) {
        double sum = 0;
        for (int i = 0; i < children; ++i) {
          double age = Place({double(ability), ability - ahead});
          sum += age;
          miss += std::abs(age - ability) / (3 * children);
        }
        found += fmt::format("{:7.2f}", sum / children);
      }
      fmt::print("{:>16} {}   {:20.2f}\n", ability, found, miss);
      EXPECT_LT(miss, 1) << name << " at " << ability;
    }
  }
}
