#include <gmock/gmock.h>

#include "CollectedLog.h"

TEST(Log, LinesGoToTheCurrentSinkByLevel) {
  CollectedLog outer;
  {
    CollectedLog inner;
    Log::Warning("No picture named {}", "cat");
    Log::Error("{} of {}", 1, 2.5);
    EXPECT_THAT(inner.warnings, testing::ElementsAre("No picture named cat"));
    EXPECT_THAT(inner.errors, testing::ElementsAre("1 of 2.5"));
  }
  Log::Info("after");
  EXPECT_THAT(outer.infos, testing::ElementsAre("after"));
  EXPECT_TRUE(outer.errors.empty());
}
