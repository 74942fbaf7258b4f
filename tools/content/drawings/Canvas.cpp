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
#include "tools/content/NumberWords.h"
#include "tools/content/Package.h"

namespace drawings {
namespace {

constexpr int glyphSize = 1000;

struct Glyph {
  std::string outline;  // path commands for this size, y up
  double advance = 0;
};

FT_Face OpenLetteringFont() {
  FT_Library library;
  FT_Face face;
  const SourceFiles files = FilesBelow("/usr/share/fonts", "/Andika-Bold.ttf");
  const bool isOpen = !files.empty() && FT_Init_FreeType(&library) == FT_Err_Ok &&
                      FT_New_Face(library, files[0].c_str(), 0, &face) == FT_Err_Ok;
  if (!isOpen) throw std::runtime_error("the font Andika is not installed");
  FT_Set_Char_Size(face, 0, glyphSize, 72, 72);
  return face;
}

template <char command, class... Points>
int AddCommand(Points... points, void* outline) {
  std::string& text = *static_cast<std::string*>(outline);
  text += command;
  ((text += fmt::format("{} {} ", points->x, points->y)), ...);
  return 0;
}

Glyph LoadGlyph(char32_t letter) {
  using P = const FT_Vector*;
  static const FT_Outline_Funcs commands{AddCommand<'M', P>, AddCommand<'L', P>, AddCommand<'Q', P, P>,
                                         AddCommand<'C', P, P, P>};
  static const FT_Face face = OpenLetteringFont();
  const FT_UInt index = FT_Get_Char_Index(face, letter);
  const bool hasLetter = index != 0 && FT_Load_Glyph(face, index, FT_LOAD_NO_HINTING) == FT_Err_Ok;
  if (!hasLetter) throw std::runtime_error("the font Andika has no letter " + Chars::FromCodePoint(letter));

  Glyph glyph;
  FT_Outline_Decompose(&face->glyph->outline, &commands, &glyph.outline);
  glyph.advance = double(face->glyph->advance.x);
  return glyph;
}

const Glyph& GlyphOf(char32_t letter) {
  static std::map<char32_t, Glyph> glyphs;
  auto found = glyphs.find(letter);
  if (found == glyphs.end()) found = glyphs.emplace(letter, LoadGlyph(letter)).first;
  return found->second;
}

}  // namespace

Dot Around(Dot centre, double radius, double turn) {
  double angle = turn * 2 * std::numbers::pi;
  return {centre.x + radius * std::sin(angle), centre.y - radius * std::cos(angle)};
}

std::vector<Dot> RegularCorners(Dot centre, double radius, int corners, double turn) {
  std::vector<Dot> dots;
  for (int i = 0; i < corners; ++i) dots.push_back(Around(centre, radius, turn + double(i) / corners));
  return dots;
}

std::vector<Dot> Curve(Dot centre, Dot radii, double fromTurn, double toTurn) {
  std::vector<Dot> dots;
  constexpr int stepsPerTurn = 72;
  const int steps = 1 + int(std::abs(toTurn - fromTurn) * stepsPerTurn);
  for (int i = 0; i <= steps; ++i) {
    Dot unit = Around({0, 0}, 1, fromTurn + (toTurn - fromTurn) * i / steps);
    dots.push_back(centre + Dot{unit.x * radii.x, unit.y * radii.y});
  }
  return dots;
}

double TextWidth(const std::string& text, double size) {
  double width = 0;
  for (char32_t letter : Chars::ToCodePoints(text)) width += GlyphOf(letter).advance * size / glyphSize;
  return width;
}

void Canvas::Path(const std::vector<Dot>& dots, bool closed, const char* fill, Pen pen) {
  std::string commands;
  for (Dot dot : dots) {
    commands += fmt::format("{}{:.1f} {:.1f}", commands.empty() ? 'M' : 'L', dot.x, dot.y);
    Reach(dot, pen.width / 2);
  }
  if (closed) commands += "z";
  const char* const stroke = pen.width > 0 ? pen.colour : none;
  const char* const dashes = pen.dashed ? R"( stroke-dasharray="12 14")" : "";
  body += fmt::format(
      R"(<path d="{}" fill="{}" stroke="{}" stroke-width="{}" stroke-linejoin="round" stroke-linecap="round"{}/>)",
      commands, fill, stroke, pen.width, dashes);
}

void Canvas::Line(Dot from, Dot to, Pen pen) { Lines({from, to}, pen); }
void Canvas::Lines(const std::vector<Dot>& dots, Pen pen) { Path(dots, false, none, pen); }
void Canvas::Polygon(const std::vector<Dot>& corners, const char* fill, Pen pen) { Path(corners, true, fill, pen); }

void Canvas::ArrowHead(Dot from, Dot tip, Pen pen) {
  const double length = pen.width * 2.4;
  const Dot back = (from - tip) * (length / std::hypot(from.x - tip.x, from.y - tip.y));
  const Dot across{-back.y * 0.6, back.x * 0.6};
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
  const Dot near = topLeft + Dot{radius, radius};
  const Dot far = topLeft + size - Dot{radius, radius};
  const Dot centres[] = {{far.x, near.y}, far, {near.x, far.y}, near};  // of the corners, clockwise from the top right
  std::vector<Dot> outline;
  for (int i = 0; i < 4; ++i) {
    const std::vector<Dot> corner = Curve(centres[i], {radius, radius}, i / 4.0, (i + 1) / 4.0);
    outline.insert(outline.end(), corner.begin(), corner.end());
  }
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
  const bool isWholeCircle = toTurn - fromTurn >= 1;
  if (!isWholeCircle) corners.push_back(centre);
  Polygon(corners, fill, pen);
}

void Canvas::Text(Dot at, const std::string& text, double size, Align align) {
  const double width = TextWidth(text, size);
  const double scale = size / glyphSize;
  double x = at.x;
  if (align == Align::Centre) x -= width / 2;
  if (align == Align::Right) x -= width;

  Reach({x, at.y - size * 0.45});
  Reach({x + width, at.y + size * 0.6});
  const double baseline = at.y + size * 0.35;
  for (char32_t letter : Chars::ToCodePoints(text)) {
    const Glyph& glyph = GlyphOf(letter);
    body += fmt::format(R"svg(<path transform="matrix({0:.4f} 0 0 -{0:.4f} {1:.1f} {2:.1f})" d="{3}" fill="{4}"/>)svg",
                        scale, x, baseline, glyph.outline, ink);
    x += glyph.advance * scale;
  }
}

void Canvas::Number(Dot at, int number, double size, Align align) {
  std::string digits = std::to_string(std::abs(number));
  const bool hasCommas = digits.size() > 4;  // not in 1000 to 9999
  if (hasCommas) digits = WithThousandsCommas(digits);
  Text(at, (number < 0 ? "−" : "") + digits, size, align);
}

void Canvas::Reach(Dot dot, double radius) {
  low = {std::min(low.x, dot.x - radius), std::min(low.y, dot.y - radius)};
  high = {std::max(high.x, dot.x + radius), std::max(high.y, dot.y + radius)};
}

void Canvas::ReachWithMargin(Dot topLeft, Dot bottomRight) {
  Reach(topLeft + margin);
  Reach(bottomRight - margin);
}

std::string Canvas::Svg() const {
  const Dot size = high - low + margin * 2;
  const Dot shift = margin - low;
  return fmt::format(R"svg(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 {0:.0f} {1:.0f}" width="{0:.0f}" )svg"
                     R"svg(height="{1:.0f}"><g transform="translate({2:.1f} {3:.1f})">{4}</g></svg>)svg"
                     "\n",
                     size.x, size.y, shift.x, shift.y, body);
}

}  // namespace drawings
