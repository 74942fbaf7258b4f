// Lays out text, and holds the position of every letter, in the coordinates of the given area.
//
//   TextLayout layout("Tap the <b>cat</b>", {.font = "body", .size = 48, .wrap = true}, area);
//   layout.Characters()[4].box;   // the "t" of "the": marks don't count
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

// Returns how much of the free space goes to the left of the content, and how much above it, from 0 to 1.
constexpr Vec2 AlignmentFraction(TextAlign align) { return {float(int(align) % 3) / 2, float(int(align) / 3) / 2}; }

// Widens spaces until lines fill the area's width: all lines (Flush), or all but the last of a paragraph (Justified).
enum class TextJustification { None, Justified, Flush };
// What to put in the middle of the area when text is centred: its lines as a whole, the baseline of the first line, or
// only the ink of the letters.
enum class TextCentring { Lines, Baseline, Ink };

struct TextStyle {
  std::string font = "body";
  float size = 40;
  float shrinkTo = 0;  // if set, uses the largest whole size between this and `size` that fits the area
  bool bold = false, italic = false;
  Lettering letters;
  bool wrap = false;
  bool cutOff = false;  // leave out text that doesn't fit, and end with "…"
  bool marks = true;    // read marks such as <b>, see TextMarks.h
  TextAlign align = TextAlign::Left;
  TextJustification spread = TextJustification::None;
  TextCentring across = TextCentring::Lines, down = TextCentring::Lines;
  float lineHeight = 1.2f;  // distance between lines, times the size

  bool operator==(const TextStyle&) const = default;
};

struct TextCharacter {
  Rect box;  // from the descender line to the ascender line; spaces have one, too
  int line = 0;
  bool joined = false;  // an accent or half of an emoji: no caret before it
};

struct TextLine {
  int first = 0, end = 0;  // characters
  float baseline = 0;
  float height = 0;  // line spacing
  float left = 0, right = 0;
  float bottom = 0, top = 0;  // descender and ascender line
};

struct TextGlyph {
  const Font* font;
  uint32_t glyph;
  int character;
  Vec2 position;  // on the baseline
  float size;
  std::optional<Color> color;  // set by a mark
};

// An underline, a line through letters, or the highlight behind them.
struct TextStroke {
  Rect box;
  int character;
  std::optional<Color> color;
  bool isHighlight = false;
};

struct Caret {
  float x = 0, bottom = 0, top = 0;
};

class TextLayout {
 public:
  TextLayout() = default;
  TextLayout(std::string_view text, const TextStyle& style, const Rect& area);

  const std::vector<TextCharacter>& Characters() const { return characters; }
  const std::vector<TextLine>& Lines() const { return lines; }  // at least one, even if the text is empty
  const std::vector<TextGlyph>& Glyphs() const { return glyphs; }
  const std::vector<TextStroke>& Strokes() const { return strokes; }

  float Size() const { return size; }                    // the size in use, after shrinking
  Vec2 PreferredSize() const { return preferred; }       // width without wrapping, height at the current width
  Rect Bounds() const { return bounds; }                 // without the spaces at which lines were wrapped
  int FittingCharacterCount() const { return fitting; }  // how many characters fit into the area, from the start

  // Caret indices range from 0, before the first character, to the number of characters, after the last one.
  int NearestCaretIndex(Vec2 point) const;
  bool CanPlaceCaret(int index) const;
  Caret CaretAt(int index) const;

 private:
  friend class TextTypesetter;
  int NearestLineIndex(float y) const;
  bool IsEndOnNextLine(const TextLine& line) const;
  void Move(Vec2 offset);

  std::vector<TextCharacter> characters;
  std::vector<TextLine> lines;
  std::vector<TextGlyph> glyphs;
  std::vector<TextStroke> strokes;
  float size = 0;
  Vec2 preferred;
  Rect bounds;
  int fitting = 0;
};
