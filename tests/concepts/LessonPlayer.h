// Plays the lesson that is on the screen to its end, by finger alone, and fails the test for whatever is wrong with it.
// Each form of lesson brings its player:
//
//   static void PlayPagedLesson(const LessonPlay& play) { … }     // up to the form that asks how it was
//   LESSON_PLAYER("ConceptExplanation", PlayPagedLesson)
#pragma once

#include <string>
#include <vector>

#include "concepts/LessonList.h"
#include "driver/Hand.h"

struct LessonPlay {
  Hand& app;
  bool makesMistakes = false;  // one in each task, before the right answer
  bool tapsTwice = false;      // what one tap chooses
};

namespace LessonPlayer {

bool Add(const std::string& scene, void (*play)(const LessonPlay&));
bool IsInLesson();
void Play(const LessonPlay& play);  // and skips the form

// What the builder has made.
std::vector<ListedLesson> AllLessons();
bool HasClip(const std::string& key);  // "CEA/…"

// Each from its start, in one app for each product.
void PlayAll(const std::vector<ListedLesson>& lessons, bool makesMistakes, bool tapsTwice = false);

}  // namespace LessonPlayer

#define LESSON_PLAYER(scene, play) [[maybe_unused]] static const bool play##IsAPlayer = LessonPlayer::Add(scene, play);
