// Draws the pictures that questions name: things to count, shapes, clocks, charts … content/questions/README.md lists
// them all.
#pragma once

#include <optional>
#include <string>

// The picture as SVG; none for a name of no known kind, such as "cat". Throws for one such as "clock_7_99".
std::optional<std::string> DrawQuestionPicture(const std::string& name);
