#include <gmock/gmock.h>

#include "tools/content/games/GameLevels.h"

TEST(GameLevels, AWrongLineIsRefusedWithItsPlace) {
  for (const std::string wrong : {"3: 1-5 1-4, 3-6 1-3, 1-5 1-2", "2: 1-5 1-4, 3-6 1-3", "2: 5-1 1-4, 3-6 1-3, 1-5 1-2",
                                  "2: 1-5 1-4, 3-6 1-3, 1-5 0-2", "2: 1-5 1-4, 3-6, 1-5 1-2"}) {
    const SourceLines lines = LinesOfText("1: 1-5 1-4, 3-6 1-3, 1-5 1-2\n" + wrong, "levels.txt");
    EXPECT_THAT([&] { GameLevelsDocument(lines, 0); },
                testing::ThrowsMessage<ContentError>(testing::HasSubstr("levels.txt:2")))
        << wrong;
  }
}
