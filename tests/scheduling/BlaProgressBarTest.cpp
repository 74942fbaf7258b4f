#include <gtest/gtest.h>

#include "engine/ui/Layout.h"
#include "scheduling/placement/BlaProgressBar.h"
#include "support/AppDriver.h"

TEST(BlaProgressBar, HasASegmentForEachRound) {
  struct {
    int total, filled;
    float fill, star;  // in segments
  } cases[] = {{8, 3, 3, 3.5f}, {4, 6, 4, 3.5f}, {2, 0, 0, 0.5f}, {1, 0, 0, 0.5f}, {8, 8, 8, 7.5f}};
  AppDriver app("scheduling/BlaProgressBar");
  auto bar = app.Root()->Get<BlaProgressBar>();
  for (auto& [total, filled, fill, star] : cases) {
    bar->InitialiseProgressBar(total, filled);
    app.Frame();
    float segment = app.Root()->Height() / total;
    EXPECT_NEAR(bar->progressFill->Height(), fill * segment, 0.1);
    EXPECT_NEAR(bar->star->AnchoredPosition().y, star * segment, 0.1);

    int lines = 0;
    for (auto& line : bar->segments->object->Children()) {
      if (!line->IsActive() || line->Height() == 0) continue;
      float above = app.Root()->Height() / 2 - line->LocalPosition().y;
      EXPECT_NEAR(above, ++lines * segment, 4) << "of " << total;
    }
    EXPECT_EQ(lines, total - 1);
  }
  bar->InitialiseProgressBar(0, 0);
  EXPECT_FALSE(bar->separator->IsActive());
}

TEST(BlaProgressBar, RisesWithEveryAnswer) {
  AppDriver app("scheduling/BlaProgressBar");
  auto bar = app.Root()->Get<BlaProgressBar>();
  bar->InitialiseProgressBar(2, 0);
  float height = app.Root()->Height();
  for (int answer = 1; answer <= 5; ++answer) {
    auto filling = bar->FillProgressToNextSegment(answer / 5.0f, true);
    app.Wait(0.5);
    EXPECT_TRUE(filling.IsRunning());
    app.Wait(0.6);
    EXPECT_FALSE(filling.IsRunning());
    EXPECT_NEAR(bar->progressFill->Height(), height * answer / 10, 0.1);
  }
  bar->FillProgressToNextSegment(1, false);
  EXPECT_NEAR(bar->progressFill->Height(), height, 0.1);
  bar->FillProgressToNextSegment(0.2f, false);  // the bar is full
  EXPECT_NEAR(bar->progressFill->Height(), height, 0.1);
}
