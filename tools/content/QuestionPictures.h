// Draws the pictures that questions name: things to count, shapes, clocks, parts of a circle, charts, angles.
#pragma once

#include <optional>
#include <set>
#include <string>
#include <vector>

#include "Curriculum.h"

// The picture as SVG; none for names that are not drawn from numbers, such as "cat".
//   count_star_5  shape_triangle  clock_7_20  part_3_4  array_2_5  chart_3_5_2_8  angle_60
std::optional<std::string> DrawQuestionPicture(const std::string& name);
