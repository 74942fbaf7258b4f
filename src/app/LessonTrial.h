// Reads the list of all lessons in the package.
#pragma once

#include <vector>

#include "concepts/LessonList.h"

std::vector<ListedLesson> ReadLessonList();
