// The pictures that rows name, and the drawings that are made from such a name.
#pragma once

#include <optional>
#include <set>
#include <string>

#include "tools/content/curriculum/Curriculum.h"

// Every name that follows a #.
std::set<std::string> PicturesOf(const CurriculumQuestion& row);

// As SVG. None for a picture that is not drawn from its name; throws for one whose numbers cannot be drawn.
std::optional<std::string> DrawNamedPicture(const std::string& name);
