// What a grid question is written in: points and segments on a sheet of 12 by 8 cells, counted from its lower left
// corner. Each layout lets the child draw on a part of that sheet.
#pragma once

#include <optional>
#include <string>

namespace coordinates {

struct Point {
  int column = 0, row = 0;
  auto operator<=>(const Point&) const = default;
};

// A segment equals its reverse. A point has both ends in one place.
struct Item {
  Point from, to;

  Item(Point first, Point second);
  bool IsPoint() const { return from == to; }
  bool operator==(const Item&) const = default;
};

struct Lattice {
  enum class Axes { None, Simple, FourQuadrants };
  Point lowest, highest;
  Axes axes = Axes::None;

  static Lattice Named(const std::string& layoutType);
  bool Holds(Point point) const;
  // "(2,3)" or "(1,1),(4,5)". None when it is written otherwise, or lies outside.
  std::optional<Item> Read(const std::string& entry) const;
};

}  // namespace coordinates
