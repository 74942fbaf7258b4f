// Where every letter of a text stands. All places are in the units and the space of the given area.
//
//   TextLayout layout("Tap the <b>cat</b>", {.font = "body", .size = 48, .wrap = true}, area);
//   layout.Characters()[4].box;   // the "t" of "the": marks do not count
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/text/Fonts.h"
#include "engine/text/Lettering.h"
#include "engine/values/Color.h"
#include "engine/values/Geometry.h"

enum class TextAlign { TopLeft, Top, TopRight, Left, Centre, Right, BottomLeft, Bottom, BottomRight };
// Spaces grow until a line is as wide as the area. Justified leaves the last line of a paragraph alone, Flush none.
enum class TextSpread { None, Justified, Flush };
// What stands in the middle of the area when a text is centred there: its lines, the baseline of the first one, or just
// what is drawn.
enum class TextCentre { Lines, Baseline, Ink };

struct TextStyle {
  std::string font = "body";
  float size = 40;
  float shrinkTo = 0;  // when set, the largest whole size between this and `size` that fits the area
  bool bold = false, italic = false;
  Lettering letters;
  bool wrap = false;
  bool cutOff = false;  // leave out what does not fit, and end with "…"
  bool marks = true;    // read <b> and the like, see TextMarks.h
  TextAlign align = TextAlign::Left;
  TextSpread spread = TextSpread::None;
  TextCentre across = TextCentre::Lines, down = TextCentre::Lines;
  float lineHeight = 1.2f;  // from line to line, times the size

  bool operator==(const TextStyle&) const = default;
};

struct TextCharacter {
  Rect box;  // from the descender line to the ascender line; spaces have one too
  int line = 0;
  bool joined = false;  // an accent or half of an emoji: no caret before it
};

struct TextLine {
  int first = 0, end = 0;  // characters
  float baseline = 0;
  float height = 0;  // from line to line
  float left = 0, right = 0;
  float bottom = 0, top = 0;  // descender and ascender line
};

struct TextGlyph {
  const Font* font;
  uint32_t glyph;
  int character;
  Vec2 position;  // on the baseline
  float size;
  std::optional<Color> color;  // from a mark
};

// Underlines, strikes, and the marker's band behind a highlighted line.
struct TextStroke {
  Rect box;
  int character;
  std::optional<Color> color;
  bool isMarker = false;
};

struct Caret {
  float x = 0, bottom = 0, top = 0;
};

class TextLayout {
 public:
  TextLayout() = default;
  TextLayout(std::string_view text, const TextStyle& style, const Rect& area);

  const std::vector<TextCharacter>& Characters() const { return characters; }
  const std::vector<TextLine>& Lines() const { return lines; }  // at least one, also of an empty text
  const std::vector<TextGlyph>& Glyphs() const { return glyphs; }
  const std::vector<TextStroke>& Strokes() const { return strokes; }

  float Size() const { return size; }                // the size in use, chosen or given
  Vec2 PreferredSize() const { return preferred; }   // width without wrapping, height at the present width
  Rect Bounds() const { return bounds; }             // around the characters, without spaces at the ends of lines
  int FittingCharacters() const { return fitting; }  // how many of the first characters lie inside the area

  // Places count from 0, before the first character, to the number of characters.
  int NearestCaret(Vec2 point) const;
  bool HasCaret(int place) const;
  Caret CaretAt(int place) const;

 private:
  friend class TextSetter;
  int NearestLine(float y) const;
  void Move(Vec2 way);

  std::vector<TextCharacter> characters;
  std::vector<TextLine> lines;
  std::vector<TextGlyph> glyphs;
  std::vector<TextStroke> strokes;
  float size = 0;
  Vec2 preferred;
  Rect bounds;
  int fitting = 0;
};
