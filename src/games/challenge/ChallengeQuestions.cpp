#include <algorithm>

#include "core/helpers/CollectionExtensions.h"
#include "engine/values/Random.h"
#include "games/challenge/SixtySecondChallenge.h"
#include "games/sums/Sums.h"
#include "state/document/CurrentStateManager.h"

// Returns the unlocked tables that the child has practised. Easy ones don't need any practice, and they are also the
// fallback if there are no others.
std::vector<int> SixtySecondChallenge::TablesToDrawFrom(const Json& timesTablesData) {
  const std::vector<int> easyTables = {1, 2, 5, 10};
  std::vector<int> tables;
  for (int number = 1; number <= 12; ++number) {
    const Json table = timesTablesData[std::to_string(number)];
    const bool isOpen = table.IsObject() && !table.Get("locked", false);
    if (!isOpen) continue;

    const bool hasBeenPractised = table["accuracyLearn"].Get("answered", 0) > 0;
    const bool isEasy = std::ranges::count(easyTables, number) > 0;
    if (hasBeenPractised || isEasy) tables.push_back(number);
  }
  return tables.empty() ? easyTables : tables;
}

void SixtySecondChallenge::GenerateQuestions(int count) {
  const std::vector<int> allTables = TablesToDrawFrom(CurrentStateManager::GetJsonProperty(StateKeys::timesTablesData));
  const std::vector<int> allMultipliers = {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12};
  std::vector<int> remainingTables, remainingMultipliers;
  for (int i = 0; i < count; ++i) {
    int first = PickWithoutRepeats(remainingTables, allTables);
    int second = PickWithoutRepeats(remainingMultipliers, allMultipliers);
    const bool swapsNumbers = Random::Whole(0, 2) == 0;
    if (swapsNumbers) std::swap(first, second);

    questions.push_back({.text = Sums::Make(gameMode, first, second).question,
                         .numbers = {first, second},
                         .answers = GenerateAnswers(first, second)});
  }
}

// Returns the right answer first, and then those of similar questions, such as 5 x 9 for 6 x 7.
std::vector<int> SixtySecondChallenge::GenerateAnswers(int first, int second) const {
  const auto numberNear = [](int number) { return number + Random::Whole(0, 7) - 1; };  // from 1 less to 5 more
  std::vector<int> answers = {Sums::Make(gameMode, first, second).answer};
  while (answers.size() < bombs.size()) {
    int wrongAnswer = numberNear(first);
    if (gameMode == Sums::multiply) wrongAnswer *= numberNear(second);
    if (std::ranges::count(answers, wrongAnswer) == 0) answers.push_back(wrongAnswer);
  }
  return answers;
}
