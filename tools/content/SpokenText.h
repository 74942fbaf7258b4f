// A question or hint as it is read aloud. Speech synthesisers pass over the gaps, powers and fractions in written sums.
#pragma once

#include <string>

std::string SpokenText(const std::string& text);   // "7 × ? = 56": "7 × what number = 56"
