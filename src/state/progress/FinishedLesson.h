// Remembers the lesson that the child has just finished, until they see the results of its questions. If they have to
// stop in between, the next visit begins with the questions, and the lesson's stars still count. Otherwise, children
// who only have a few minutes would begin the same lesson every day.
#pragma once

#include "state/SceneParameters.h"

namespace FinishedLesson {

// Takes the lesson's concept, stars and time from SceneParameters.
void Remember();
// Call this when the child sees the results of an exercise. If the exercise was about another concept, does nothing.
void Forget();
// Opens the concept's scrolling lesson, or only its questions if the child has finished the lesson in the last week.
void OpenLessonOrQuestions(SceneParameters::Parameters next);

}  // namespace FinishedLesson
