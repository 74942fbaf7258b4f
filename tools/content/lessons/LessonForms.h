// Each form of lesson has a function that turns a lesson's lines into the document that its scene reads:
//
//   MadeLesson MakePagedLesson(const Lesson& lesson) { … }
//   LESSON_FORM("paged", MakePagedLesson)
#pragma once

#include "LessonWords.h"
#include "engine/values/Json.h"

namespace lessons {

// Assets that the app needs for a document.
struct LessonAssets {
  std::map<std::string, std::string> clips;     // "CEA/…" → what it says, with numbers in words
  std::map<std::string, std::string> pictures;  // "Scrolling/cat" → "cat", the name that a question would use
  std::map<std::string, std::string> sounds;    // "CEA/clap" → the sound's own key
  std::map<std::string, Place> picturePlaces;   // by picture name: the line to report if it's missing
};

// A finished lesson. Its document is packaged as a "text" with the key "FORM_ID".
struct MadeLesson : LessonAssets {
  Json document;
};

using LessonForm = MadeLesson (*)(const Lesson&);
bool RegisterLessonForm(const std::string& name, LessonForm form);

// Calls the function for the lesson's form. Throws a ContentError if the lesson has a mistake.
MadeLesson MakeLesson(const Lesson& lesson);

// Returns all lessons in the folder and its subfolders, including samples.
std::vector<Lesson> ReadLessons(const std::filesystem::path& folder);
void RequestAssets(const LessonAssets& assets, const Place& place, PackagePart& part);

}  // namespace lessons

#define LESSON_FORM(name, function) \
  [[maybe_unused]] static const bool LESSON_JOIN(lessonForm, __COUNTER__) = lessons::RegisterLessonForm(name, function);
