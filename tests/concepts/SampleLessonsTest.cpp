#include <gtest/gtest.h>

#include "concepts/LessonPlayer.h"

TEST(SampleLessons, TakeAMistakeAndThenTheRightAnswerInEveryTask) {
  std::vector<ListedLesson> samples = LessonPlayer::AllLessons();
  std::erase_if(samples, [](const ListedLesson& lesson) { return !lesson.IsSample(); });
  ASSERT_FALSE(samples.empty());
  LessonPlayer::PlayAll(samples, true);
}
