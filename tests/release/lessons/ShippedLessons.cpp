// Plays every lesson to the end, earning all the stars. Run ./test --lessons for all lessons, ./test --lessons 5030 for
// one lesson, or ./test --lessons 1261-1280 for a range of concepts.
#include <gtest/gtest.h>

#include <functional>

#include "concepts/LessonPlayer.h"
#include "engine/assets/Catalogue.h"
#include "release/ChosenName.h"

[[maybe_unused]] static const bool takesTheName = Release::testsTakeTheName = true;

// A single test plays all lessons, so that they share an app.
TEST(ShippedLessons, CanBePlayedToTheEndWithAllStars) {
  ASSERT_TRUE(Assets::Open("build/content"));
  std::vector<ListedLesson> lessons = LessonPlayer::AllLessons();
  auto isChosen = [](const ListedLesson& lesson) {
    const bool hasChosenConcept = !lesson.IsSample() && Release::IsChosen(lesson.id);
    return Release::chosenName.empty() || lesson.name == Release::chosenName || hasChosenConcept;
  };
  std::erase_if(lessons, std::not_fn(isChosen));
  ASSERT_FALSE(lessons.empty()) << "there is no such lesson";
  LessonPlayer::PlayAll(lessons, /*makesMistakes=*/false);
}
