// A form of lesson turns the lines of a lesson into the document that its scene reads.
//
//   MadeLesson MakePagedLesson(const Lesson& lesson) { … }
//   LESSON_FORM("paged", MakePagedLesson)
#pragma once

#include "LessonWords.h"
#include "engine/values/Json.h"

namespace lessons {

// What the app will ask for beside a document.
struct LessonAssets {
  std::map<std::string, std::string> clips;     // "CEA/…" → what it says, in words already
  std::map<std::string, std::string> pictures;  // "Scrolling/cat" → "cat", the name that a question would use
  std::map<std::string, std::string> sounds;    // "CEA/clap" → the key that the sound has anyway
  std::map<std::string, Place> picturePlaces;   // by name: the line to blame when a picture is missing
};

// Packaged as the text "FORM_ID".
struct MadeLesson : LessonAssets {
  Json document;
};

using LessonForm = MadeLesson (*)(const Lesson&);
bool RegisterLessonForm(const std::string& name, LessonForm form);

// By the lesson's form. Throws a ContentError.
MadeLesson MakeLesson(const Lesson& lesson);

// All lessons below the folder, samples too.
std::vector<Lesson> ReadLessons(const std::filesystem::path& folder);
void HandOver(const LessonAssets& assets, const Place& place, PackagePart& part);

}  // namespace lessons

#define LESSON_FORM(name, function) \
  [[maybe_unused]] static const bool LESSON_JOIN(lessonForm, __COUNTER__) = lessons::RegisterLessonForm(name, function);
