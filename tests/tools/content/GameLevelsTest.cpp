#include <gmock/gmock.h>

#include <algorithm>

#include "engine/values/Random.h"
#include "games/sums/Sums.h"
#include "tools/content/games/GameLevels.h"

TEST(GameLevels, ErrorsNameTheWrongLine) {
  for (const std::string wrong : {"3: 1-5 1-4, 3-6 1-3, 1-5 1-2", "2: 1-5 1-4, 3-6 1-3", "2: 5-1 1-4, 3-6 1-3, 1-5 1-2",
                                  "2: 1-5 1-4, 3-6 1-3, 1-5 0-2", "2: 1-5 1-4, 3-6, 1-5 1-2"}) {
    const SourceLines lines = LinesOfText("1: 1-5 1-4, 3-6 1-3, 1-5 1-2\n" + wrong, "levels.txt");
    EXPECT_THAT([&] { GameLevelsDocument(lines, monkeyGame); },
                testing::ThrowsMessage<ContentError>(testing::HasSubstr("levels.txt:2")))
        << wrong;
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
      for (int i = 0; i < 2000; ++i) {
        const Sums::Sum sum = isMonkey ? Sums::GenerateSum(levels, level, operation).value()
                                       : Sums::GenerateRound(levels, level, operation, 1).at(0);
        greatest = std::max(greatest, sum.answer);
      }
      return greatest;
    };
    for (const std::string& operation : {Sums::multiply, Sums::divide}) {
      const int top = int(levels.lowerLevels.size()), atTop = greatestAnswer(top, operation);
      EXPECT_EQ(greatestAnswer(top + 1, operation), atTop) << operation << isMonkey;
      EXPECT_GT(greatestAnswer(top + 5, operation), atTop) << operation << isMonkey;
    }
  }
}
