// A child who takes the placement test and then comes back every school day. They know most answers below their
// ability, and their ability grows by one year per year.
#pragma once

#include <cmath>
#include <random>
#include <set>

#include "data/QuestionDAO.h"
#include "engine/values/Random.h"
#include "support/Finish.h"
#include "support/GuestChild.h"

class SchoolChild : public GuestChild {
 protected:
  double ability = 0, placedLearningAge = 0;
  std::map<std::string, int> done;  // number of exercises, by kind
  std::map<int64_t, int> asked;     // how many times each question was asked after the placement, by question ID
  std::set<int64_t> newConceptIds;  // IDs of the concepts that were new to the child

  void Begin(const std::string& name, int age, double ahead = 0) {
    Random::Seed(7);
    product = name;
    birthYear = 2025 - age;
    ability = age + 0.9 + ahead;
    GetStarted();
    ASSERT_NO_FATAL_FAILURE(product == "tables" ? DoFirstTable() : DoPlacement());
    placedLearningAge = LearningAge();
    asked.clear();
  }

  // Call this on a Tuesday, or the weekends won't fit.
  void Live(int schoolDays, int exercisesPerDay) {
    for (int day = 0; day < schoolDays && !HasFailure(); ++day) {
      SCOPED_TRACE(fmt::format("day {}, learning age {}", day + 1, LearningAge()));
      for (int i = 0; i < exercisesPerDay && !HasFailure(); ++i) DoNextExercise();

      const bool isFriday = day % 5 == 3;
      const int nights = isFriday ? 3 : 1;
      const int week = (day + 1) / 5;
      table = 2 + week % 11;  // a new times table each week, from 2 to 12
      ability += nights / 365.0;
      CloseFor(std::chrono::days(nights));
      Open(product);
    }
  }

  static double LearningAge() { return State::GetJsonProperty(StateKeys::kelvraAge).ToDouble(); }

 private:
  bool KnowsAnswer(const Question& question) override {
    ++asked[question.id];
    const bool isNewConcept = exercise == "newThisWeek" || exercise == "words";
    if (isNewConcept) newConceptIds.insert(question.concept_id);

    // The probability is 0.59 for concepts at the child's ability, 0.94 for those a year below, and 0.03 a year above.
    const auto askedConcept = Finish(QuestionDAO::Instance->GetConceptFromId(question.concept_id));
    const double yearsAhead = ability - askedConcept->kelvra_age->ToDouble();
    const double probability = 0.95 / (1 + std::exp(-4 * yearsAhead - 0.5));
    return std::bernoulli_distribution(probability)(chance);
  }

  // Prefers new topics to practice.
  void DoNextExercise() {
    FollowTour();
    const std::vector<std::string> offered = OfferedExercises();
    for (const char* kind : {"newThisWeek", "powerUp", "words", "learn", "xADay", "revise"}) {
      if (std::ranges::count(offered, kind) == 0) continue;
      exercise = kind;
      ++done[kind];
      return DoExercise(kind);
    }
    FAIL() << "no node on the path opens questions";
  }

  std::string exercise;  // the kind of the current exercise
  std::mt19937 chance{7};
};
