// The rules that decide what the child can do next: each answers whether one kind of exercise is offered now. They read
// the child's document and the concepts of its country.
//
//   if (co_await learningZoneManager->IsXADayEnabled()) …
//
// The rules of one product are false in the others.
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "data/records/AddedExtra.h"
#include "data/records/Concept.h"
#include "data/records/ConceptMistakes.h"
#include "engine/objects/Component.h"
#include "engine/tasks/Task.h"

class LearningZoneManager : public Component {
 public:
  // The tuning document "XADayParameters" of the product. A to J shape how many X-a-days come before New This Week.
  struct XADayParameters {
    Decimal A = 1, B = 2;  // weight and limit of the learning age's lead; tables: B is the highest "learnCount"
    Decimal C = 3, D = Decimal(5.5);  // weight of the early years, and up to which age; tables: C for "challengeCount"
    Decimal E = 100, F = 1;           // stars that make one unit of overuse, and units that are free
    Decimal G = 20, H = 3;            // added to the mistakes, and their divisor
    Decimal I = 3, J = 10;            // at least and at most
    RECORD(A, B, C, D, E, F, G, H, I, J)
  };
  // "PowerUpParameters": how many of the largest mistake counts are summed; X-a-days before a Power-Up, from B to C.
  struct PowerUpParameters {
    int32_t A = 5, B = 20, C = 30;
    RECORD(A, B, C)
  };

  static constexpr int revisesRequiredBeforeWords = 2;
  static constexpr int revisesAllowedBeforeWords = 4;

  // --- Every product
  Task<bool> IsAssignmentEnabled(bool useStoredAssignmentsValue);
  static Task<bool> IsTrickyQuestionsEnabled();
  static bool IsBaselineEnabled();  // the placement: all but tables
  static bool IsTourEnabled();
  // --- Maths and english (DailyExerciseRules.cpp)
  Task<bool> IsXADayEnabled();
  Task<bool> IsNewThisWeekEnabled();
  Task<bool> IsPowerUpEnabled();
  Task<int> GetRequiredForNTW();  // X-a-days that come first
  Task<int> GetRequiredForPU();
  // --- Times tables and spelling
  Task<bool> IsLearnEnabled();
  Task<bool> IsChallengeEnabled();
  Task<bool> IsReviseEnabled();
  Task<bool> IsWordsEnabled();

  // All answers, in the child's document: the backend and the games read them there.
  Task<void> UpdateExerciseEnabledStatesJson();

  // --- What the rules go by
  using Concepts = std::shared_ptr<const std::vector<Concept>>;   // outlives ClearCache for whoever holds it
  Task<Concepts> GetConcepts();                                   // of the child's country, kept until ClearCache
  Task<int> GetNearestConceptIdFromKelvraAge(Decimal kelvraAge);  // 0 without concepts
  static Task<std::vector<AddedExtra>> GetAssignments();          // that the child can do now
  Task<int> GetNumberOfAssignments(bool useStoredValue);
  void ClearCache();

 private:
  Concepts cachedConcepts;
  std::optional<int> numberOfAssignments;
  std::optional<XADayParameters> paramsXADay;

  // The learning age among the ages that concepts have.
  struct Ages {
    bool none = true;
    Decimal lowest, top, learning;
    bool IsAtLowest() const { return learning == lowest; }
    bool IsAtTop() const { return learning == top; }
  };
  Task<Ages> GetAges(Decimal fallback);
  const XADayParameters& ParametersXADay();
};
