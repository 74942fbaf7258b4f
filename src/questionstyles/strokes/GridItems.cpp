#include "questionstyles/strokes/GridItems.h"

#include <algorithm>
#include <vector>

#include "core/helpers/StringExtensions.h"
#include "engine/values/Pattern.h"

namespace coordinates {

Item::Item(Point first, Point second) : from(std::min(first, second)), to(std::max(first, second)) {}

Lattice Lattice::Named(const std::string& layoutType) {
  if (layoutType.contains("SIMPLEAXIS")) return {{1, 1}, {12, 8}, Axes::Simple};
  if (layoutType.contains("4QUADSIMPLE")) return {{0, 0}, {12, 8}, Axes::FourQuadrants};
  if (layoutType.contains("SQUAREGRID")) return {{2, 0}, {10, 8}};
  return {{0, 0}, {12, 8}};
}

bool Lattice::Holds(Point point) const {
  return point.column >= lowest.column && point.column <= highest.column && point.row >= lowest.row &&
         point.row <= highest.row;
}

std::optional<Item> Lattice::Read(const std::string& entry) const {
  std::vector<int> numbers;
  for (const std::string& number : Chars::Split(Pattern(R"(\{.*\}|[( )])").Replace(entry, ""), ","))
    numbers.push_back(ParseInt(number, -1));
  if (numbers.size() != 2 && numbers.size() != 4) return {};
  const Item item({numbers[0], numbers[1]}, {numbers[numbers.size() - 2], numbers.back()});
  return Holds(item.from) && Holds(item.to) ? std::optional(item) : std::nullopt;
}

}  // namespace coordinates
