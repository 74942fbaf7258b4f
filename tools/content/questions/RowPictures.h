// Finds the pictures that rows use, and draws those whose name says how.
#pragma once

#include <optional>
#include <set>
#include <string>

#include "tools/content/curriculum/Curriculum.h"

// Returns every name that follows a #.
std::set<std::string> PicturesOf(const CurriculumQuestion& row);

// Returns the drawing as SVG, or null if the name doesn't say how to draw it. Throws if its numbers can't be drawn.
std::optional<std::string> DrawNamedPicture(const std::string& name);
