// The points and segments of grid questions. They're on a sheet of 12 by 8 cells, and counted from its bottom left
// corner. Some layouts only let the child draw on a part of this sheet.
#pragma once

#include <optional>
#include <string>

namespace coordinates {

struct Point {
  int column = 0, row = 0;
  auto operator<=>(const Point&) const = default;
};

// A segment, or a point if both ends are the same. A segment equals its reverse.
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
  // Parses "(2,3)" or "(1,1),(4,5)". Returns nullopt if the entry has another format, or is outside the lattice.
  std::optional<Item> Read(const std::string& entry) const;
};

}  // namespace coordinates
