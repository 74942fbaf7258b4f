// The rules that decide what the child can do next. Each one returns whether a kind of exercise is available now, based
// on the child's document and the concepts for their country.
//
//   if (co_await learningZoneManager->IsXADayEnabled()) …
//
// Rules return false in products without the exercise, but IsXADayEnabled and IsNewThisWeekEnabled don't check that.
#pragma once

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
  // The product's tuning document "XADayParameters". In maths and English, it decides how many X-a-days come before New
  // This Week: 1, plus the four amounts below, rounded down. Negative amounts count as 0.
  struct XADayParameters {
    Decimal A = 1, B = 2;             // A for each year that the learning age is above the real age, up to B
    Decimal C = 3, D = Decimal(5.5);  // C for each year that the learning age is below D
    Decimal E = 100, F = 1;           // 1 for every E stars earned this week, minus F
    Decimal G = 20, H = 3;            // (mistakes + G) / H, for the concept closest to the learning age
    Decimal I = 3, J = 10;            // the lowest and the highest total
    RECORD(A, B, C, D, E, F, G, H, I, J)

    // In times tables, "learn" and the challenge are offered as long as today's count is at most this.
    Decimal MaxLearnCount() const { return B; }
    Decimal MaxChallengeCount() const { return C; }
  };
  // The tuning document "PowerUpParameters". A power-up comes after B to C X-a-days. It comes sooner if there are many
  // mistakes in the A concepts with the most mistakes.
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
  Task<bool> IsPowerUpEnabled();  // also forgets all power-ups in the child's document but the last three
  Task<int> GetRequiredForNTW();  // how many X-a-days have to come first
  Task<int> GetRequiredForPU();
  // --- Times tables and spelling
  Task<bool> IsLearnEnabled();
  Task<bool> IsChallengeEnabled();
  Task<bool> IsReviseEnabled();
  Task<bool> IsWordsEnabled();

  // Saves all results to the child's document, for the backend. The app itself doesn't read them.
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

  // The child's learning age, clamped to the ages that the concepts cover.
  struct Ages {
    bool none = true;
    Decimal lowest, top, learning;
    bool IsAtLowest() const { return learning == lowest; }
    bool HasLearntEverything() const;
  };
  Task<Ages> GetAges(Decimal fallbackLearningAge);
  Task<int> GetMistakesAtLevel(Decimal learningAge);
  const XADayParameters& GetXADayParameters();
};
