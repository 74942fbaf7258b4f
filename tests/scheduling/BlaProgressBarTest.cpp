#include <gtest/gtest.h>

#include "engine/ui/Layout.h"
#include "scheduling/placement/BlaProgressBar.h"
#include "support/AppDriver.h"

TEST(BlaProgressBar, HasASegmentForEachRound) {
  struct {
    int rounds, completedRounds;
    float filledSegments, starsSegment;  // the star is in the middle of the next segment
  } cases[] = {{8, 3, 3, 3.5f}, {4, 6, 4, 3.5f}, {2, 0, 0, 0.5f}, {1, 0, 0, 0.5f}, {8, 8, 8, 7.5f}};
  AppDriver app("scheduling/BlaProgressBar");
  const auto bar = app.Root()->Get<BlaProgressBar>();
  for (const auto& [rounds, completedRounds, filledSegments, starsSegment] : cases) {
    bar->InitialiseProgressBar(rounds, completedRounds);
    app.Frame();
    const float segmentHeight = app.Root()->Height() / rounds;
    EXPECT_NEAR(bar->progressFill->Height(), filledSegments * segmentHeight, 0.1);
    EXPECT_NEAR(bar->star->AnchoredPosition().y, starsSegment * segmentHeight, 0.1);

    int lineCount = 0;
    for (const Ref<SceneObject>& line : bar->segments->object->Children()) {
      const bool isVisible = line->IsActive() && line->Height() != 0;
      if (!isVisible) continue;
      ++lineCount;
      const float distanceFromTop = app.Root()->Height() / 2 - line->LocalPosition().y;
      EXPECT_NEAR(distanceFromTop, lineCount * segmentHeight, 4) << "of " << rounds;
    }
    EXPECT_EQ(lineCount, rounds - 1);
  }

  bar->InitialiseProgressBar(0, 0);
  EXPECT_FALSE(bar->separator->IsActive());
}

TEST(BlaProgressBar, RisesWithEveryAnswer) {
  AppDriver app("scheduling/BlaProgressBar");
  auto bar = app.Root()->Get<BlaProgressBar>();
  bar->InitialiseProgressBar(/*totalSegments=*/2, /*filledSegments=*/0);
  const float height = app.Root()->Height();
  for (int answer = 1; answer <= 5; ++answer) {
    const Task<void> filling = bar->FillProgressToNextSegment(answer / 5.0f, /*animate=*/true);
    app.Wait(0.5);
    EXPECT_TRUE(filling.IsRunning());
    app.Wait(0.6);
    EXPECT_FALSE(filling.IsRunning());
    EXPECT_NEAR(bar->progressFill->Height(), height * answer / 10, 0.1);
  }

  bar->FillProgressToNextSegment(1, /*animate=*/false);
  EXPECT_NEAR(bar->progressFill->Height(), height, 0.1);
  bar->FillProgressToNextSegment(0.2f, /*animate=*/false);  // the bar is full
  EXPECT_NEAR(bar->progressFill->Height(), height, 0.1);
}
