// A word game's table: pairs of strings, in the order of the document.
#pragma once

#include <string>
#include <utility>
#include <vector>

namespace wordgames {

using WordTable = std::vector<std::pair<std::string, std::string>>;

// Returns the packaged document with this name if it has more than five pairs, otherwise the built-in table.
WordTable LoadWordTable(const std::string& name);

}  // namespace wordgames
