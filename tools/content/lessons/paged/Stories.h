// A question can show the story of its concept's lesson beside it.
#pragma once

#include "tools/content/lessons/Lesson.h"

namespace lessons::paged {

// Throws a ContentError that names the questions whose lesson has no story.
void CheckStories(const LessonConcepts& concepts, const std::vector<Lesson>& lessons);

}  // namespace lessons::paged
