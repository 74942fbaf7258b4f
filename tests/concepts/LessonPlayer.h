// Plays the lesson on the screen to the end, using only taps and drags, and fails the test if anything is wrong with
// the lesson. Each form of lesson adds its own player:
//
//   static void PlayPagedLesson(const LessonPlay& play) { … }     // stops at the feedback form
//   LESSON_PLAYER("ConceptExplanation", PlayPagedLesson)
#pragma once

#include <string>
#include <vector>

#include "concepts/LessonList.h"
#include "driver/Hand.h"

struct LessonPlay {
  Hand& app;
  bool makesMistakes = false;  // makes one mistake in each task before the right answer
  bool tapsTwice = false;      // taps twice where one tap would do
};

namespace LessonPlayer {

bool Add(const std::string& scene, void (*play)(const LessonPlay&));
bool IsInLesson();
void Play(const LessonPlay& play);  // also skips the feedback form at the end

// Returns all lessons that the builder has made.
std::vector<ListedLesson> AllLessons();
bool HasClip(const std::string& key);  // such as "CEA/…"

// Plays each lesson from its start, in one app per product.
void PlayAll(const std::vector<ListedLesson>& lessons, bool makesMistakes, bool tapsTwice = false);

}  // namespace LessonPlayer

#define LESSON_PLAYER(scene, play) [[maybe_unused]] static const bool play##IsAPlayer = LessonPlayer::Add(scene, play);
