#include <gmock/gmock.h>

#include <algorithm>

#include "engine/values/Random.h"
#include "games/sums/Sums.h"
#include "tools/content/games/GameLevels.h"

TEST(GameLevels, ErrorsNameTheWrongLine) {
  const std::string rightLine = "1: 1-5 1-4, 3-6 1-3, 1-5 1-2\n";
  for (const std::string wrongLine :
       {"3: 1-5 1-4, 3-6 1-3, 1-5 1-2", "2: 1-5 1-4, 3-6 1-3", "2: 5-1 1-4, 3-6 1-3, 1-5 1-2",
        "2: 1-5 1-4, 3-6 1-3, 1-5 0-2", "2: 1-5 1-4, 3-6, 1-5 1-2"}) {
    const SourceLines lines = LinesOfText(rightLine + wrongLine, "levels.txt");
    EXPECT_THAT([&] { GameLevelsDocument(lines, monkeyGame); },
                testing::ThrowsMessage<ContentError>(testing::HasSubstr("levels.txt:2")))
        << wrongLine;
  }
}

TEST(GameLevels, TimesTablesGetHarderAboveTheLastListedLevel) {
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
      EXPECT_GT(greatestAnswer(lastLevel + 5, operation), answerAtLastLevel) << operation << isMonkey;
    }
  }
}
