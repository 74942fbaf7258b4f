// Fills a TextLayout: reads the marks, shapes the words, chooses the size, breaks the lines and places everything.
// Widths are stored as fractions of the text size, so trying another size doesn't require shaping again.
#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/text/LineBreaks.h"
#include "engine/text/Shaping.h"
#include "engine/text/TextFitting.h"
#include "engine/text/TextLayout.h"
#include "engine/text/TextMarks.h"

class TextTypesetter {
 public:
  TextTypesetter(TextLayout& layout, std::string_view text, const TextStyle& style, const Rect& area)
      : layout(layout), style(style), area(area), marked(ParseMarks(text, style.marks)) {
    letterSizes = ApplyCaseAndGetSizes(marked.characters, style.letters.letterCase);
  }

  void Set();

 private:
  struct Look {  // shared by all characters with the same marks
    const Font* font;
    float fixedSize;  // negative: use the text size
  };
  struct Span {  // a line that hasn't been placed yet
    int first, end;
    float width;  // without the trailing spaces where the line was broken
  };
  struct Wrapped {
    std::vector<Span> lines;
    bool cutsWords = false;
    float width = 0;
  };
  struct Extent {
    float capital = 0, descent = 0, height = 0;
    float Full() const { return capital + 2 * descent; }  // the capitals are in the middle
  };

  int Count() const { return int(marked.characters.size()); }
  const Look& LookOf(int i) const { return looks[marked.styleOf[i]]; }
  float SizeOf(const Look& look, float size) const { return look.fixedSize < 0 ? size : look.fixedSize; }
  float PartOfSize(int i) const { return style.letters.Size() * (letterSizes.empty() ? 1 : letterSizes[i]); }
  float LetterSize(int i, float size) const { return SizeOf(LookOf(i), size) * PartOfSize(i); }
  float WidthOf(int i, float size) const { return shaped[i].width * LetterSize(i, size); }
  float Raised(const Look& look) const {
    return style.letters.Height() * look.font->capitalHeight * SizeOf(look, layout.size);
  }
  bool IsSpace(int i) const;

  void ReadLooks();
  void Shape();
  Wrapped Wrap(float size, float width) const;
  Extent ExtentOf(const Span& line, float size) const;
  float HeightOf(const Wrapped& text, float size) const;
  bool Fits(float size) const;
  int CountFitting(const Wrapped& text) const;
  void LeaveRoomForDots(const Wrapped& text);
  void PlaceLines(const Wrapped& text);
  float GrowthOfSpacesIn(const Span& line) const;
  void PlaceCharacters();
  void PlaceGlyphs();
  void PlaceDots();
  void PlaceStrokes();
  void AddStroke(int first, int end, float middle, std::optional<Color> color);
  void AddMarker(int first, int end);

  TextLayout& layout;
  const TextStyle& style;
  const Rect area;
  MarkedText marked;
  std::vector<float> letterSizes;  // see ApplyCaseAndGetSizes
  std::vector<Look> looks;         // one for each of marked.styles
  std::vector<ShapedCharacter> shaped;
  std::vector<ShapedGlyph> glyphs;
  std::vector<LineBreak> breaks;
  std::vector<float> growths;  // how much the spaces in each line grow, if they are spread
  int shown = 0;               // number of characters; if text is cut off, there is room for "…" after them
  float dots = 0;              // the width of "…", or 0 if there is none
};

namespace {

constexpr float textTolerance = 0.05f;  // so that rounding errors don't matter if a box was made to fit its text

}  // namespace

bool TextTypesetter::IsSpace(int i) const {
  char32_t c = marked.characters[i];
  return c <= ' ' || c == 0x200B || c == 0x3000;
}

void TextTypesetter::Set() {
  ReadLooks();
  Shape();
  breaks = FindLineBreaks(marked.characters);

  layout.size = FitFontSize(style, [&](float size) { return Fits(size); });
  Wrapped text = Wrap(layout.size, area.width);
  layout.fitting = CountFitting(text);
  LeaveRoomForDots(text);
  if (Count() > 0) {
    float wished = style.size;
    float height = wished == layout.size ? HeightOf(text, wished) : HeightOf(Wrap(wished, area.width), wished);
    layout.preferred = {Wrap(wished, std::numeric_limits<float>::infinity()).width, height};
  }
  PlaceLines(text);
  PlaceCharacters();
  PlaceGlyphs();
  PlaceDots();
  PlaceStrokes();
  const Vec2 way = CentringCorrection(style, area, layout.glyphs, layout.lines.front().baseline);
  if (way != Vec2()) layout.Move(way);
}

void TextTypesetter::ReadLooks() {
  for (const MarkedStyle& mark : marked.styles) {
    const Font& font = Fonts::Get(style.font, style.bold || mark.bold, style.italic || mark.italic);
    looks.push_back({&font, mark.size.value_or(-1)});
  }
}

void TextTypesetter::Shape() {
  shaped.resize(marked.characters.size());
  std::u32string_view text = marked.characters;
  for (int i = 0; i < Count();) {
    const Look& look = LookOf(i);
    if (float spaces = BlankWidthInSpaces(text[i]); spaces >= 0) {
      shaped[i++].width = spaces * look.font->space;
      continue;
    }
    int end = i + 1;  // a change of colour alone doesn't split a word
    while (end < Count() && BlankWidthInSpaces(text[end]) < 0 && LookOf(end).font == look.font &&
           LookOf(end).fixedSize == look.fixedSize && PartOfSize(end) == PartOfSize(i)) {
      end++;
    }
    const ShapedWord& word = ShapeWord(*look.font, text.substr(i, end - i));
    std::ranges::copy(word.characters, shaped.begin() + i);
    for (ShapedGlyph glyph : word.glyphs) {
      glyph.character += i;
      glyphs.push_back(glyph);
    }
    i = end;
  }
}

TextTypesetter::Wrapped TextTypesetter::Wrap(float size, float width) const {
  Wrapped result;
  int first = 0, chance = 0;  // where the line begins, and the last place where it may end
  float x = 0, inked = 0;     // width so far, with and without trailing spaces
  auto endLine = [&](int end, float lineWidth) {
    result.lines.push_back({first, end, lineWidth});
    result.width = std::max(result.width, lineWidth);
    first = chance = end;
  };
  float inkedAtChance = 0;
  for (int i = 0; i < Count(); i++) {
    float step = WidthOf(i, size);
    bool space = IsSpace(i);
    while (style.wrap && !space && !shaped[i].joined && i > first && x + step > width + textTolerance) {
      bool betweenWords = chance > first;
      if (!betweenWords) result.cutsWords = true;
      endLine(betweenWords ? chance : i, betweenWords ? inkedAtChance : inked);
      x = inked = 0;
      for (int k = first; k < i; k++) inked = x += WidthOf(k, size);
    }
    x += step;
    if (!space) inked = x;
    if (breaks[i] == LineBreak::Forced) {
      endLine(i + 1, x);
      x = inked = 0;
    } else if (breaks[i] == LineBreak::Allowed) {
      chance = i + 1;
      inkedAtChance = inked;
    }
  }
  endLine(Count(), style.wrap ? std::max(inked, std::min(x, width)) : x);
  return result;
}

TextTypesetter::Extent TextTypesetter::ExtentOf(const Span& line, float size) const {
  Extent extent;
  auto include = [&](const Look& look) {
    float s = SizeOf(look, size);
    extent.capital = std::max(extent.capital, look.font->capitalHeight * s);
    extent.descent = std::max(extent.descent, look.font->descent * s);
    extent.height = std::max(extent.height, style.lineHeight * s);
  };
  if (line.first == line.end) include(looks[line.first > 0 ? marked.styleOf[line.first - 1] : 0]);
  for (int i = line.first; i < line.end; i++) {
    if (i == line.first || marked.styleOf[i] != marked.styleOf[i - 1]) include(LookOf(i));
  }
  return extent;
}

float TextTypesetter::HeightOf(const Wrapped& text, float size) const {
  Extent last = ExtentOf(text.lines.front(), size);
  float height = last.Full() / 2;
  for (size_t i = 1; i < text.lines.size(); i++) {
    Extent next = ExtentOf(text.lines[i], size);
    height += (last.height + next.height) / 2;
    last = next;
  }
  return height + last.Full() / 2;
}

bool TextTypesetter::Fits(float size) const {
  Wrapped text = Wrap(size, area.width);
  return !text.cutsWords && text.width <= area.width + textTolerance &&
         HeightOf(text, size) <= area.height + textTolerance;
}

// Returns how many characters fit. The first line may be taller than the box, because text is still readable in a box
// that isn't quite tall enough.
int TextTypesetter::CountFitting(const Wrapped& text) const {
  Extent last = ExtentOf(text.lines.front(), layout.size);
  float height = last.Full() / 2;
  for (const Span& line : text.lines) {
    Extent extent = ExtentOf(line, layout.size);
    if (line.first > 0) {
      height += (last.height + extent.height) / 2;
      if (height + extent.Full() / 2 > area.height + textTolerance) return line.first;
    }
    last = extent;
    float x = 0;
    for (int i = line.first; i < line.end; i++) {
      x += WidthOf(i, layout.size);
      if (!IsSpace(i) && x > area.width + textTolerance) return i;
    }
  }
  return Count();
}

void TextTypesetter::LeaveRoomForDots(const Wrapped& text) {
  shown = style.cutOff ? layout.fitting : Count();
  int next = shown;
  while (next < Count() && IsSpace(next)) next++;
  if (shown == 0 || next == Count()) return;

  const float width =
      ShapeWord(*LookOf(shown - 1).font, U"…").characters.front().width * LetterSize(shown - 1, layout.size);
  const Span& line = *std::ranges::find_if(text.lines, [&](const Span& each) { return each.end >= shown; });
  int end = 0;
  float x = 0;
  for (int i = line.first; i < shown; i++) {
    x += WidthOf(i, layout.size);
    if (!IsSpace(i) && !shaped[i + 1].joined && x + width <= area.width + textTolerance) end = i + 1;
  }
  if (end == 0) return;  // too narrow for "…"
  shown = end;
  dots = width;
}

void TextTypesetter::PlaceLines(const Wrapped& text) {
  // Text that is cut off doesn't affect the alignment.
  Wrapped visible = text;
  if (style.cutOff && layout.fitting < Count()) {
    std::erase_if(visible.lines, [&](const Span& line) { return line.first > 0 && line.first >= layout.fitting; });
    visible.lines.back().width += dots;
    for (Span& line : visible.lines) line.width = std::min(line.width, area.width);
  }
  float height = HeightOf(visible, layout.size);
  Vec2 share = AlignmentFraction(style.align);
  float top = area.Top() - (area.height - height) * share.y;
  float middle = 0, lastHeight = 0;
  for (size_t i = 0; i < text.lines.size(); i++) {
    const Span& span = i < visible.lines.size() ? visible.lines[i] : text.lines[i];
    Extent extent = ExtentOf(span, layout.size);
    middle = i == 0 ? top - extent.Full() / 2 : middle - (lastHeight + extent.height) / 2;
    lastHeight = extent.height;
    if (style.spread != TextJustification::None) growths.push_back(GrowthOfSpacesIn(span));
    const float width = growths.empty() || growths.back() == 0 ? span.width : area.width;
    const float left = area.x + (area.width - width) * share.x;
    layout.lines.push_back({span.first, span.end, middle - extent.capital / 2, extent.height, left, left + width,
                            middle - extent.Full() / 2, middle + extent.Full() / 2});
  }
  Rect around = Rect::FromEdges(layout.lines[0].left, layout.lines[visible.lines.size() - 1].bottom,
                                layout.lines[0].right, layout.lines[0].top);
  for (size_t i = 1; i < visible.lines.size(); i++) {
    around = Rect::FromEdges(std::min(around.x, layout.lines[i].left), around.y,
                             std::max(around.Right(), layout.lines[i].right), around.Top());
  }
  layout.bounds = around;
}

// Returns how much to widen each space in the line. Non-breaking spaces keep their width, and trailing spaces don't
// count.
float TextTypesetter::GrowthOfSpacesIn(const Span& line) const {
  int end = line.end;
  while (end > line.first && IsSpace(end - 1)) end--;
  const auto letters = marked.characters.begin();
  const int spaces = std::count(letters + line.first, letters + end, U' ');
  const bool endsParagraph = line.end == Count() || breaks[line.end - 1] == LineBreak::Forced;
  return ExtraSpaceWidth(style, area.width - line.width, spaces, endsParagraph);
}

void TextTypesetter::PlaceCharacters() {
  layout.characters.reserve(marked.characters.size());
  for (size_t row = 0; row < layout.lines.size(); row++) {
    const TextLine& line = layout.lines[row];
    float x = line.left;
    for (int i = line.first; i < line.end; i++) {
      const Look& look = LookOf(i);
      float size = LetterSize(i, layout.size), width = WidthOf(i, layout.size);
      float descent = look.font->descent * size, capital = look.font->capitalHeight * size;
      if (!growths.empty() && marked.characters[i] == ' ') width += growths[row];
      layout.characters.push_back(
          {{x, line.baseline + Raised(look) - descent, width, capital + 2 * descent}, int(row), shaped[i].joined});
      x += width;
    }
  }
}

void TextTypesetter::PlaceGlyphs() {
  layout.glyphs.reserve(glyphs.size());
  for (const ShapedGlyph& glyph : glyphs) {
    int i = int(glyph.character);
    float size = LetterSize(i, layout.size);
    if (size <= 0 || i >= shown) continue;
    const TextCharacter& character = layout.characters[i];
    float baseline = layout.lines[character.line].baseline + Raised(LookOf(i));
    Vec2 pen = {character.box.x + glyph.x * size, baseline + glyph.y * size};
    layout.glyphs.push_back({glyph.font, glyph.glyph, i, pen, size, marked.styles[marked.styleOf[i]].color});
  }
}

void TextTypesetter::PlaceDots() {
  if (dots == 0) return;
  const int last = shown - 1;
  const TextCharacter& character = layout.characters[last];
  const Look& look = LookOf(last);
  const float size = LetterSize(last, layout.size);
  const Vec2 place = {character.box.Right(), layout.lines[character.line].baseline + Raised(look)};
  for (const ShapedGlyph& glyph : ShapeWord(*look.font, U"…").glyphs) {
    layout.glyphs.push_back({glyph.font, glyph.glyph, last, place + Vec2(glyph.x, glyph.y) * size, size,
                             marked.styles[marked.styleOf[last]].color});
  }
}

void TextTypesetter::PlaceStrokes() {
  if (style.letters == Lettering() && marked.styles.size() == 1) return;
  for (const TextLine& line : layout.lines) {
    int end = std::min(line.end, shown);
    while (end > line.first && IsSpace(end - 1)) end--;
    if (style.letters.highlighted && end > line.first) AddMarker(line.first, end);
    for (int i = line.first; i < end;) {
      int last = i;
      while (last < end && marked.styleOf[last] == marked.styleOf[i]) last++;
      const MarkedStyle& mark = marked.styles[marked.styleOf[i]];
      if (style.letters.underlined || mark.underlined)
        AddStroke(i, last, -LookOf(i).font->underline, mark.underlineColor ? mark.underlineColor : mark.color);
      if (style.letters.struck || mark.struck) AddStroke(i, last, StrikethroughHeight(*LookOf(i).font), mark.color);
      i = last;
    }
  }
}

void TextTypesetter::AddStroke(int first, int end, float middle, std::optional<Color> color) {
  const Look& look = LookOf(first);
  const Rect &from = layout.characters[first].box, &to = layout.characters[end - 1].box;
  const Vec2 baseline(from.x, layout.lines[layout.characters[first].line].baseline + Raised(look));
  TextStroke stroke =
      StrokeAt(*look.font, SizeOf(look, layout.size) * style.letters.Size(), baseline, to.Right() - from.x, middle);
  stroke.character = first;
  stroke.color = color;
  layout.strokes.push_back(stroke);
}

void TextTypesetter::AddMarker(int first, int end) {
  const TextLine& line = layout.lines[layout.characters[first].line];
  layout.strokes.push_back(HighlightBehind(
      Rect::FromEdges(layout.characters[first].box.x, line.bottom, layout.characters[end - 1].box.Right(), line.top)));
}

TextLayout::TextLayout(std::string_view text, const TextStyle& style, const Rect& area) {
  TextTypesetter(*this, text, style, area).Set();
}
