// Draws pictures for questions as SVG, and keeps track of their size. x goes right, y down.
#pragma once

#include <string>
#include <vector>

namespace drawings {

constexpr const char* ink = "#003D4C";
constexpr const char* blue = "#00A8DB";
constexpr const char* medium = "#9AEBFF";
constexpr const char* pale = "#E5FAFF";
constexpr const char* gold = "#FDB912";
constexpr const char* orange = "#FF7A00";
constexpr const char* red = "#DC3737";
constexpr const char* white = "#FFFFFF";
constexpr const char* faint = "#A9C4CB";
constexpr const char* none = "none";

struct Dot {
  double x, y;
  Dot operator+(Dot other) const { return {x + other.x, y + other.y}; }
  Dot operator-(Dot other) const { return {x - other.x, y - other.y}; }
  Dot operator*(double factor) const { return {x * factor, y * factor}; }
};

constexpr Dot middle{200, 200};  // of a square picture: see Canvas::Square()

// Returns a point on a circle. `turn` goes clockwise from the top, as on a clock, and 1 is a whole turn.
Dot Around(Dot centre, double radius, double turn);
std::vector<Dot> RegularCorners(Dot centre, double radius, int corners, double turn = 0);

struct Pen {
  double width = 6;
  const char* colour = ink;
  bool dashed = false;
};

enum class Align { Left, Centre, Right };

class Canvas {
 public:
  void Line(Dot from, Dot to, Pen pen = {});
  void Lines(const std::vector<Dot>& dots, Pen pen = {});
  void Arrow(Dot from, Dot to, Pen pen = {});
  void ArrowHead(Dot from, Dot tip, Pen pen = {});
  void Polygon(const std::vector<Dot>& corners, const char* fill, Pen pen = {});
  void Box(Dot topLeft, Dot size, const char* fill, Pen pen = {});
  void RoundedBox(Dot topLeft, Dot size, double radius, const char* fill, Pen pen = {});
  void Circle(Dot centre, double radius, const char* fill, Pen pen = {});
  void Oval(Dot centre, Dot radii, const char* fill, Pen pen = {});
  void Arc(Dot centre, double radius, double fromTurn, double toTurn, Pen pen = {});
  void Slice(Dot centre, double radius, double fromTurn, double toTurn, const char* fill, Pen pen = {});
  // Draws letters as outlines, because the SVG library can't draw text. `at` is halfway up the capital letters.
  void Text(Dot at, const std::string& text, double size, Align align = Align::Centre);
  void Number(Dot at, int number, double size, Align align = Align::Centre);

  // Makes the picture reach at least this far. Pictures that children compare with each other must have the same scale.
  void Reach(Dot dot, double radius = 0);
  void Square() { Reach(middle, 194); }
  // Makes the picture, including its margin, reach at least from one corner to the other.
  void ReachWithMargin(Dot topLeft, Dot bottomRight);

  std::string Svg() const;  // cropped to what it reaches, plus a margin

 private:
  static constexpr Dot margin{6, 6};

  void Path(const std::vector<Dot>& dots, bool closed, const char* fill, Pen pen);

  std::string body;
  Dot low{1e9, 1e9}, high{-1e9, -1e9};
};

double TextWidth(const std::string& text, double size);
// Returns the points of an elliptical arc, clockwise.
std::vector<Dot> Curve(Dot centre, Dot radii, double fromTurn, double toTurn);

}  // namespace drawings
