// A table of a word game: pairs of texts, in the order in which they were written.
#pragma once

#include <string>
#include <utility>
#include <vector>

namespace wordgames {

using WordTable = std::vector<std::pair<std::string, std::string>>;

// The packaged document of this name if it has more than five pairs, else the built-in table.
WordTable LoadWordTable(const std::string& name);

}  // namespace wordgames
