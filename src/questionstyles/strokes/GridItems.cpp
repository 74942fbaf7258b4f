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
  const std::string list = Pattern(R"(\{.*\}|[( )])").Replace(entry, "");  // "1,1,4,5" in "(1,1),(4,5){red}"
  std::vector<int> numbers;
  for (const std::string& number : Chars::Split(list, ",")) numbers.push_back(ParseInt(number, -1));
  const bool isPoint = numbers.size() == 2;
  const bool isSegment = numbers.size() == 4;
  if (!isPoint && !isSegment) return {};

  const Point first = {numbers[0], numbers[1]};
  const Point second = isSegment ? Point{numbers[2], numbers[3]} : first;
  const Item item(first, second);
  if (!Holds(item.from) || !Holds(item.to)) return {};
  return item;
}

}  // namespace coordinates
