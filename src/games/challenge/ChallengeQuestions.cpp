#include <fmt/ranges.h>

#include <algorithm>

#include "core/helpers/CollectionExtensions.h"
#include "engine/values/Random.h"
#include "games/challenge/SixtySecondChallenge.h"
#include "games/sums/Sums.h"
#include "state/document/CurrentStateManager.h"

std::vector<int> SixtySecondChallenge::TablesToDrawFrom(const Json& timesTablesData) {
  const std::vector<int> easy = {1, 2, 5, 10};
  std::vector<int> pool;
  for (int number = 1; number <= 12; ++number) {
    const Json table = timesTablesData[std::to_string(number)];
    if (!table.IsObject() || table.Get("locked", false)) continue;
    if (table["accuracyLearn"].Get("answered", 0) > 0 || std::ranges::count(easy, number) > 0) pool.push_back(number);
  }
  return pool.empty() ? easy : pool;
}

void SixtySecondChallenge::GenerateQuestions(int count) {
  const std::vector<int> allTables = TablesToDrawFrom(CurrentStateManager::GetJsonProperty(StateKeys::timesTablesData));
  const std::vector<int> allMultipliers = {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12};
  std::vector<int> tables, multipliers;
  for (int i = 0; i < count; ++i) {
    int first = PickWithoutRepeats(tables, allTables), second = PickWithoutRepeats(multipliers, allMultipliers);
    if (Random::Whole(0, 2) == 0) std::swap(first, second);
    Question& question = questions.emplace_back();
    question.question = Sums::Make(gameMode, first, second).question;
    question.a = std::to_string(first);
    question.b = std::to_string(second);
    GenerateAnswers(question, first, second);
  }
}

void SixtySecondChallenge::GenerateAnswers(Question& question, int first, int second) const {
  auto near = [](int number) { return number + Random::Whole(0, 7) - 1; };
  std::vector<int> answers = {Sums::Make(gameMode, first, second).answer};
  while (answers.size() < bombs.size()) {
    const int wrong = gameMode == Sums::multiply ? near(first) * near(second) : near(first);
    if (std::ranges::count(answers, wrong) == 0) answers.push_back(wrong);
  }
  question.c = fmt::format("{}", fmt::join(answers, "|"));
}
