// Draws pictures from their names: "clock_7_20" is a picture of the kind "clock" with the parts 7 and 20.
#pragma once

#include <fmt/format.h>

#include <map>
#include <ranges>
#include <string>
#include <vector>

#include "Canvas.h"

namespace drawings {

// The parts of a picture's name, without its kind. There is at least one. The functions throw if a part is missing or
// out of range.
class Parts {
 public:
  explicit Parts(std::vector<std::string> parts) : parts(std::move(parts)) {}

  size_t Count() const { return parts.size(); }
  void RequireCount(size_t fewest) const;
  bool IsNumber(size_t place) const;
  int Number(size_t place, int least, int most) const;  // "m3" is −3
  const std::string& Word(size_t place) const;
  std::string Label(size_t place) const;  // as shown: "BigBen" is "Big Ben", and "q" is "?"

  double Length(size_t place) const;  // 6 for "6cm", and 0 for a label without a number

  struct Named {
    std::string name;
    int value;
  };
  // Reads names and values such as "cat_3_dog_5", beginning at this part. Values without a name are called A, B, C …
  std::vector<Named> NamedValues(size_t first, int most) const;

  // Looks up the word at this place in the table. Throws if it isn't there.
  template <class T>
  const T& Choose(size_t place, const std::map<std::string, T>& table) const;
  [[noreturn]] static void Refuse(const std::string& problem);

 private:
  std::vector<std::string> parts;
};

// Returns the value for this key. Throws if the table doesn't have it.
template <class Key, class T>
const T& FindIn(const std::map<Key, T>& table, const Key& key) {
  const auto found = table.find(key);
  if (found != table.end()) return found->second;
  Parts::Refuse(fmt::format("\"{}\" must be one of {}", key, fmt::join(std::views::keys(table), " ")));
}

template <class T>
const T& Parts::Choose(size_t place, const std::map<std::string, T>& table) const {
  return FindIn(table, Word(place));
}

struct Kind {
  const char* example;  // begins with the kind's name
  void (*draw)(Canvas&, const Parts&);
};
using Kinds = std::vector<Kind>;

Kinds NumberKinds();
Kinds ShapeKinds();
Kinds AngleKinds();
Kinds AreaKinds();
Kinds SolidKinds();
Kinds PositionKinds();
Kinds MeasureKinds();
Kinds ChartKinds();
const Kinds& AllKinds();

// Returns the ratio of two sides, clamped so that the picture stays clear. If one has no length, returns `unknown`.
double Proportion(double side, double other, double unknown);

// Draws a flat shape or a thing to count, such as "star".
void DrawThing(Canvas& canvas, const std::string& name, Dot centre, double radius);

// Marks a right angle with a square, and any other with an arc. The angle begins at `from`. Degrees go anticlockwise
// from the right, as on a protractor.
void MarkAngle(Canvas& canvas, Dot corner, double from, double degrees, double radius);

}  // namespace drawings
