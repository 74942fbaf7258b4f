// Finds the pictures that rows use.
#pragma once

#include <set>
#include <string>

#include "tools/content/curriculum/Curriculum.h"

// Returns every name that follows a #.
std::set<std::string> PicturesOf(const CurriculumQuestion& row);
