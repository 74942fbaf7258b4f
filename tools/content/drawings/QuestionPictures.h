// Draws the pictures that questions name: things to count, shapes, clocks, charts … content/questions/README.md lists
// them all.
#pragma once

#include <optional>
#include <string>

// Returns the picture as SVG, or null if the name is of no known kind, such as "cat". Throws if a part is invalid, as
// in "clock_7_99".
std::optional<std::string> DrawQuestionPicture(const std::string& name);
