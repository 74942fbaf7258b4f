// The rules that decide what the child can do next. Each one returns whether a kind of exercise is available now, based
// on the child's document and the concepts for their country.
//
//   if (co_await learningZoneManager->IsXADayEnabled()) …
//
// Rules return false in products without the exercise, but IsXADayEnabled and IsNewThisWeekEnabled don't check that.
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
  // The product's tuning document "XADayParameters". A to J decide how many X-a-days come before New This Week.
  struct XADayParameters {
    Decimal A = 1, B = 2;             // if the child is ahead: factor and limit; tables: B is the highest "learnCount"
    Decimal C = 3, D = Decimal(5.5);  // in the early years: factor and highest age; tables: C limits "challengeCount"
    Decimal E = 100, F = 1;           // stars per unit of overuse, and how many units are free
    Decimal G = 20, H = 3;            // adds (mistakes + G) / H
    Decimal I = 3, J = 10;            // lowest and highest total
    RECORD(A, B, C, D, E, F, G, H, I, J)
  };
  // "PowerUpParameters": a power-up comes after B to C X-a-days, sooner if the A highest mistake counts add up to more.
  struct PowerUpParameters {
    int32_t A = 5, B = 20, C = 30;
    RECORD(A, B, C)
  };

  static constexpr int revisesRequiredBeforeWords = 2;
  static constexpr int revisesAllowedBeforeWords = 4;

  // --- Every product
  Task<bool> IsAssignmentEnabled(bool useStoredAssignmentsValue);
  static Task<bool> IsTrickyQuestionsEnabled();
  static bool IsBaselineEnabled();  // the placement, in all products except tables
  static bool IsTourEnabled();
  // --- Maths and English (DailyExerciseRules.cpp)
  Task<bool> IsXADayEnabled();
  Task<bool> IsNewThisWeekEnabled();
  Task<bool> IsPowerUpEnabled();
  Task<int> GetRequiredForNTW();  // X-a-days that have to come first
  Task<int> GetRequiredForPU();
  // --- Times tables and spelling
  Task<bool> IsLearnEnabled();
  Task<bool> IsChallengeEnabled();
  Task<bool> IsReviseEnabled();
  Task<bool> IsWordsEnabled();

  // Saves all results to the child's document, where the backend and the games read them.
  Task<void> UpdateExerciseEnabledStatesJson();

  // --- Data for the rules
  using Concepts = std::shared_ptr<const std::vector<Concept>>;   // stays valid after ClearCache
  Task<Concepts> GetConcepts();                                   // for the child's country, cached until ClearCache
  Task<int> GetNearestConceptIdFromKelvraAge(Decimal kelvraAge);  // 0 if there are no concepts
  static Task<std::vector<AddedExtra>> GetAssignments();          // those that the child can do now
  Task<int> GetNumberOfAssignments(bool useStoredValue);
  void ClearCache();

 private:
  Concepts cachedConcepts;
  std::optional<int> numberOfAssignments;
  std::optional<XADayParameters> paramsXADay;

  // The child's learning age, limited to the range of ages that concepts have.
  struct Ages {
    bool none = true;
    Decimal lowest, top, learning;
    bool IsAtLowest() const { return learning == lowest; }
    bool IsAtTop() const { return learning == top; }
  };
  Task<Ages> GetAges(Decimal fallback);
  const XADayParameters& ParametersXADay();
};
