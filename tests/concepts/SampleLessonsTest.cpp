#include <gtest/gtest.h>

#include "concepts/LessonPlayer.h"

static std::vector<ListedLesson> Samples() {
  std::vector<ListedLesson> samples = LessonPlayer::AllLessons();
  std::erase_if(samples, [](const ListedLesson& lesson) { return !lesson.IsSample(); });
  EXPECT_FALSE(samples.empty());
  return samples;
}

TEST(SampleLessons, AcceptTheRightAnswerAfterAMistakeInEveryTask) {
  LessonPlayer::PlayAll(Samples(), /*makesMistakes=*/true);
}

TEST(SampleLessons, TreatTwoQuickTapsAsOne) {
  LessonPlayer::PlayAll(Samples(), /*makesMistakes=*/false, /*tapsTwice=*/true);
}
