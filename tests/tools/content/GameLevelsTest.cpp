#include <gmock/gmock.h>

#include <algorithm>

#include "engine/values/Random.h"
#include "games/sums/Sums.h"
#include "tools/content/games/GameLevels.h"

// A line is "level: x + y, x − y, x × y". "1-5 1-4" means that x is from 1 to 5, and y from 1 to 4.
TEST(GameLevels, ErrorsNameTheWrongLine) {
  const std::string rightLine = "1: 1-5 1-4, 3-6 1-3, 1-5 1-2\n";
  const std::pair<std::string, const char*> cases[] = {
      {"3: 1-5 1-4, 3-6 1-3, 1-5 1-2", "expected \"2: PLUS, MINUS, TIMES\""},
      {"2: 1-5 1-4, 3-6 1-3", "expected \"2: PLUS, MINUS, TIMES\""},
      {"2: 5-1 1-4, 3-6 1-3, 1-5 1-2", "a range must go up"},
      {"2: 1-5 1-4, 3-6 1-3, 1-5 0-2", "a range must go up, and start at 1 or more"},
      {"2: 1-5 1-4, 3-6, 1-5 1-2", "expected two ranges such as \"1-5 1-4\""},
  };
  for (const auto& [wrongLine, problem] : cases) {
    const SourceLines lines = LinesOfText(rightLine + wrongLine, "levels.txt");
    EXPECT_THAT([&] { GameLevelsDocument(lines, monkeyGame); },
                testing::ThrowsMessage<ContentError>(testing::HasSubstr(std::string("levels.txt:2: ") + problem)))
        << wrongLine;
  }
}

TEST(GameLevels, TimesTablesKeepGrowingAfterTheLastListedLevelWithoutAJump) {
  Random::Seed(1);
  const SourceLines lines = LinesOf({"content/games/levels.txt"});
  for (const bool isMonkey : {true, false}) {
    const std::string document = GameLevelsDocument(lines, isMonkey ? monkeyGame : explosionGames);
    const auto levels = FromJson<Sums::Levels>(Json::Parse(document));
    auto greatestAnswer = [&](int level, const std::string& operation) {
      int greatest = 0;
      for (int round = 0; round < 2000; ++round) {
        const Sums::Sum sum = isMonkey ? Sums::GenerateSum(levels, level, operation).value()
                                       : Sums::GenerateRound(levels, level, operation, 1).at(0);
        greatest = std::max(greatest, sum.answer);
      }
      return greatest;
    };
    for (const std::string& operation : {Sums::multiply, Sums::divide}) {
      const int lastLevel = int(levels.lowerLevels.size());
      const int answerAtLastLevel = greatestAnswer(lastLevel, operation);
      EXPECT_EQ(greatestAnswer(lastLevel + 1, operation), answerAtLastLevel) << operation << isMonkey;
      // Some games only add to the numbers at every fifth level.
      EXPECT_GT(greatestAnswer(lastLevel + 5, operation), answerAtLastLevel) << operation << isMonkey;
    }
  }
}
