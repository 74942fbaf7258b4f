// Questions can be shown next to the story from their concept's lesson.
#pragma once

#include "tools/content/lessons/Lesson.h"

namespace lessons::paged {

// Throws a ContentError that lists the questions with a story whose lesson has none.
void CheckStories(const LessonConcepts& concepts, const std::vector<Lesson>& lessons);

}  // namespace lessons::paged
