// The hint of a task: the steps that the author has written, and then the answer.
#pragma once

#include "concepts/scrolling/ConceptData.h"
#include "tools/content/lessons/LessonWords.h"

namespace lessons::scrolling {

void AddHints(const WordLine& line, CDElement& task);

// Adds the answer if the child has to type or set a clock. Any other answer can be found by trying. The app only shows
// this step after a mistake. `frames` has the boxes. Call this after the line's "set" lines, which may change them.
void AddAnswer(CDElement& task, const std::vector<CDFrame>& frames);

}  // namespace lessons::scrolling
