#include "Canvas.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>

#include "engine/values/Chars.h"
#include "tools/content/Package.h"

namespace drawings {
namespace {

struct Glyph {
  std::string outline;  // path commands for a size of 1000, y up
  double advance = 0;
};

FT_Face OpenLetteringFont() {
  FT_Library library;
  FT_Face face;
  SourceFiles files = FilesBelow("/usr/share/fonts", "/Andika-Bold.ttf");
  if (files.empty() || FT_Init_FreeType(&library) || FT_New_Face(library, files[0].c_str(), 0, &face))
    throw std::runtime_error("the font Andika is not installed");
  FT_Set_Char_Size(face, 0, 1000, 72, 72);
  return face;
}

template <char command, class... Points>
int AddCommand(Points... points, void* outline) {
  std::string& text = *static_cast<std::string*>(outline);
  text += command;
  ((text += fmt::format("{} {} ", points->x, points->y)), ...);
  return 0;
}

const Glyph& GlyphOf(char32_t letter) {
  using P = const FT_Vector*;
  static const FT_Outline_Funcs commands{AddCommand<'M', P>, AddCommand<'L', P>, AddCommand<'Q', P, P>,
                                         AddCommand<'C', P, P, P>};
  static const FT_Face face = OpenLetteringFont();
  static std::map<char32_t, Glyph> glyphs;
  auto [entry, isNew] = glyphs.try_emplace(letter);
  if (isNew && FT_Load_Char(face, letter, FT_LOAD_NO_HINTING) == 0) {
    FT_Outline_Decompose(&face->glyph->outline, &commands, &entry->second.outline);
    entry->second.advance = double(face->glyph->advance.x);
  }
  return entry->second;
}

}  // namespace

Dot Around(Dot centre, double radius, double turn) {
  double angle = turn * 2 * std::numbers::pi;
  return {centre.x + radius * std::sin(angle), centre.y - radius * std::cos(angle)};
}

std::vector<Dot> RegularCorners(Dot centre, double radius, int corners, double turn, double inner) {
  std::vector<Dot> dots;
  for (int i = 0; i < corners; ++i) {
    dots.push_back(Around(centre, radius, turn + double(i) / corners));
    if (inner < 1) dots.push_back(Around(centre, radius * inner, turn + (i + 0.5) / corners));
  }
  return dots;
}

std::vector<Dot> Curve(Dot centre, Dot radii, double fromTurn, double toTurn) {
  std::vector<Dot> dots;
  int steps = 1 + int(std::abs(toTurn - fromTurn) * 72);
  for (int i = 0; i <= steps; ++i) {
    Dot unit = Around({0, 0}, 1, fromTurn + (toTurn - fromTurn) * i / steps);
    dots.push_back(centre + Dot{unit.x * radii.x, unit.y * radii.y});
  }
  return dots;
}

double TextWidth(const std::string& text, double size) {
  double width = 0;
  for (char32_t letter : Chars::ToCodePoints(text)) width += GlyphOf(letter).advance * size / 1000;
  return width;
}

void Canvas::Path(const std::vector<Dot>& dots, bool closed, const char* fill, Pen pen) {
  std::string commands;
  for (Dot dot : dots) {
    commands += fmt::format("{}{:.1f} {:.1f}", commands.empty() ? 'M' : 'L', dot.x, dot.y);
    Reach(dot, pen.width / 2);
  }
  body += fmt::format(
      R"(<path d="{}{}" fill="{}" stroke="{}" stroke-width="{}" stroke-linejoin="round" stroke-linecap="round"{}/>)",
      commands, closed ? "z" : "", fill, pen.width > 0 ? pen.colour : none, pen.width,
      pen.dashed ? R"( stroke-dasharray="12 14")" : "");
}

void Canvas::Line(Dot from, Dot to, Pen pen) { Lines({from, to}, pen); }
void Canvas::Lines(const std::vector<Dot>& dots, Pen pen) { Path(dots, false, none, pen); }
void Canvas::Polygon(const std::vector<Dot>& corners, const char* fill, Pen pen) { Path(corners, true, fill, pen); }

void Canvas::ArrowHead(Dot from, Dot tip, Pen pen) {
  Dot back = (from - tip) * (pen.width * 2.4 / std::hypot(from.x - tip.x, from.y - tip.y));
  Dot across{-back.y * 0.6, back.x * 0.6};
  Polygon({tip, tip + back + across, tip + back - across}, pen.colour, pen);
}

void Canvas::Arrow(Dot from, Dot to, Pen pen) {
  Line(from, to, pen);
  ArrowHead(from, to, pen);
}

void Canvas::Box(Dot topLeft, Dot size, const char* fill, Pen pen) {
  Polygon({topLeft, topLeft + Dot{size.x, 0}, topLeft + size, topLeft + Dot{0, size.y}}, fill, pen);
}

void Canvas::RoundedBox(Dot topLeft, Dot size, double radius, const char* fill, Pen pen) {
  const Dot near = topLeft + Dot{radius, radius}, far = topLeft + size - Dot{radius, radius};
  const Dot centres[] = {{far.x, near.y}, far, {near.x, far.y}, near};
  std::vector<Dot> outline;
  for (int i = 0; i < 4; ++i)
    for (Dot dot : Curve(centres[i], {radius, radius}, i / 4.0, (i + 1) / 4.0)) outline.push_back(dot);
  Polygon(outline, fill, pen);
}

void Canvas::Circle(Dot centre, double radius, const char* fill, Pen pen) { Oval(centre, {radius, radius}, fill, pen); }

void Canvas::Oval(Dot centre, Dot radii, const char* fill, Pen pen) {
  Reach(centre - radii, pen.width / 2);
  Reach(centre + radii, pen.width / 2);
  body += fmt::format(
      R"(<ellipse cx="{:.1f}" cy="{:.1f}" rx="{:.1f}" ry="{:.1f}" fill="{}" stroke="{}" stroke-width="{}"/>)", centre.x,
      centre.y, radii.x, radii.y, fill, pen.width > 0 ? pen.colour : none, pen.width);
}

void Canvas::Arc(Dot centre, double radius, double fromTurn, double toTurn, Pen pen) {
  Lines(Curve(centre, {radius, radius}, fromTurn, toTurn), pen);
}

void Canvas::Slice(Dot centre, double radius, double fromTurn, double toTurn, const char* fill, Pen pen) {
  std::vector<Dot> corners = Curve(centre, {radius, radius}, fromTurn, toTurn);
  if (toTurn - fromTurn < 1) corners.push_back(centre);
  Polygon(corners, fill, pen);
}

void Canvas::Text(Dot at, const std::string& text, double size, Align align) {
  double width = TextWidth(text, size), scale = size / 1000;
  double x = at.x - (align == Align::Left ? 0 : align == Align::Centre ? width / 2 : width);
  Reach({x, at.y - size * 0.45});
  Reach({x + width, at.y + size * 0.6});
  for (char32_t letter : Chars::ToCodePoints(text)) {
    const Glyph& glyph = GlyphOf(letter);
    body += fmt::format(R"svg(<path transform="matrix({0:.4f} 0 0 -{0:.4f} {1:.1f} {2:.1f})" d="{3}" fill="{4}"/>)svg",
                        scale, x, at.y + size * 0.35, glyph.outline, ink);
    x += glyph.advance * scale;
  }
}

void Canvas::Number(Dot at, int number, double size, Align align) {
  std::string digits = std::to_string(std::abs(number));
  if (digits.size() > 4)
    for (int place = int(digits.size()) - 3; place > 0; place -= 3) digits.insert(place, ",");
  Text(at, (number < 0 ? "−" : "") + digits, size, align);
}

void Canvas::Reach(Dot dot, double radius) {
  low = {std::min(low.x, dot.x - radius), std::min(low.y, dot.y - radius)};
  high = {std::max(high.x, dot.x + radius), std::max(high.y, dot.y + radius)};
}

std::string Canvas::Svg() const {
  constexpr Dot margin{6, 6};
  Dot size = high - low + margin * 2, shift = margin - low;
  return fmt::format(R"svg(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 {0:.0f} {1:.0f}" width="{0:.0f}" )svg"
                     R"svg(height="{1:.0f}"><g transform="translate({2:.1f} {3:.1f})">{4}</g></svg>)svg"
                     "\n",
                     size.x, size.y, shift.x, shift.y, body);
}

}  // namespace drawings
