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
    std::optional<float> fixedSize;  // replaces the text size
  };
  struct Span {  // a line that hasn't been placed yet
    int first, end;
    float width;  // without the trailing spaces where the line was broken
  };
  struct OpenLine {  // a line that is still being filled
    int first = 0;
    float width = 0;
    float inkedWidth = 0;  // without trailing spaces
    int wordsEnd = 0;      // the line will end here if the current word doesn't fit
    float wordsWidth = 0;  // its width in that case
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
  const MarkedStyle& MarkOf(int i) const { return marked.styles[marked.styleOf[i]]; }
  const Look& LookOf(int i) const { return looks[marked.styleOf[i]]; }
  float SizeOf(const Look& look, float size) const { return look.fixedSize.value_or(size); }
  float PartOfSize(int i) const { return style.letters.Size() * (letterSizes.empty() ? 1 : letterSizes[i]); }
  float LetterSize(int i, float size) const { return SizeOf(LookOf(i), size) * PartOfSize(i); }
  float WidthOf(int i, float size) const { return shaped[i].width * LetterSize(i, size); }
  // Returns how far letters with this look are above the baseline.
  float Raised(const Look& look) const {
    return style.letters.Height() * look.font->capitalHeight * SizeOf(look, layout.size);
  }
  bool IsSpace(int i) const;
  int EndWithoutSpaces(int first, int end) const;

  void ReadLooks();
  void Shape();
  int EndOfWord(int first) const;
  Wrapped Wrap(float size, float width) const;
  Extent ExtentOf(const Span& line, float size) const;
  float HeightOf(const std::vector<Span>& lines, float size) const;
  bool Fits(float size) const;
  Vec2 PreferredSize(const std::vector<Span>& lines) const;
  int CountFitting(const std::vector<Span>& lines) const;
  int EndWithinArea(const Span& line) const;
  void CutOffText(const std::vector<Span>& lines);
  std::optional<int> EndBeforeDots(const Span& lastLine, float dotsWidth) const;
  std::vector<Span> VisibleLines(const std::vector<Span>& lines) const;
  void PlaceLines(const std::vector<Span>& lines);
  void PlaceLine(const Span& line, const Extent& extent, float middle);
  Rect BoundsOfLines(size_t count) const;
  float GrowthOfSpacesIn(const Span& line) const;
  void PlaceCharacters();
  void PlaceGlyphs();
  void PlaceDots();
  void PlaceStrokes();
  int EndOfStyle(int first, int lineEnd) const;
  void AddStrokesTo(int first, int end);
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
  const char32_t c = marked.characters[i];
  return c <= ' ' || c == 0x200B || c == 0x3000;
}

int TextTypesetter::EndWithoutSpaces(int first, int end) const {
  while (end > first && IsSpace(end - 1)) end--;
  return end;
}

void TextTypesetter::Set() {
  ReadLooks();
  Shape();
  breaks = FindLineBreaks(marked.characters);

  layout.size = FitFontSize(style, [&](float size) { return Fits(size); });
  const std::vector<Span> lines = Wrap(layout.size, area.width).lines;
  layout.fitting = CountFitting(lines);
  CutOffText(lines);
  if (Count() > 0) layout.preferred = PreferredSize(lines);

  PlaceLines(lines);
  PlaceCharacters();
  PlaceGlyphs();
  PlaceDots();
  PlaceStrokes();
  const Vec2 correction = CentringCorrection(style, area, layout.glyphs, layout.lines.front().baseline);
  if (correction != Vec2()) layout.Move(correction);
}

void TextTypesetter::ReadLooks() {
  for (const MarkedStyle& mark : marked.styles) {
    const Font& font = Fonts::Get(style.font, style.bold || mark.bold, style.italic || mark.italic);
    looks.push_back({&font, mark.size});
  }
}

// Finds the width and the glyphs of each character.
void TextTypesetter::Shape() {
  shaped.resize(marked.characters.size());
  const std::u32string_view text = marked.characters;
  for (int i = 0; i < Count();) {
    const Font& font = *LookOf(i).font;
    const std::optional<float> widthInSpaces = BlankWidthInSpaces(text[i]);
    if (widthInSpaces) {
      shaped[i].width = *widthInSpaces * font.space;
      i++;
      continue;
    }

    const int end = EndOfWord(i);
    const ShapedWord& word = ShapeWord(font, text.substr(i, end - i));
    std::ranges::copy(word.characters, shaped.begin() + i);
    for (ShapedGlyph glyph : word.glyphs) {
      glyph.character += i;
      glyphs.push_back(glyph);
    }
    i = end;
  }
}

// Returns the end of the letters that can be shaped together. A change of colour alone doesn't split a word.
int TextTypesetter::EndOfWord(int first) const {
  const Look& look = LookOf(first);
  auto continuesWord = [&](int i) {
    const bool isBlank = BlankWidthInSpaces(marked.characters[i]).has_value();
    return !isBlank && LookOf(i).font == look.font && LookOf(i).fixedSize == look.fixedSize &&
           PartOfSize(i) == PartOfSize(first);
  };
  int end = first + 1;
  while (end < Count() && continuesWord(end)) end++;
  return end;
}

// Breaks the text into lines at this text size. Cuts words that are too long for a line of their own.
TextTypesetter::Wrapped TextTypesetter::Wrap(float size, float width) const {
  Wrapped result;
  OpenLine line;
  auto endLine = [&](int end, float lineWidth) {
    result.lines.push_back({line.first, end, lineWidth});
    result.width = std::max(result.width, lineWidth);
    line = {.first = end, .wordsEnd = end};
  };
  // Ends the line before the word that contains this character. The beginning of that word moves to the new line. If
  // there is no other word in the line, cuts the word before the character.
  auto wrapBefore = [&](int character) {
    const bool hasFullWords = line.wordsEnd > line.first;
    if (hasFullWords) {
      endLine(line.wordsEnd, line.wordsWidth);
    } else {
      result.cutsWords = true;
      endLine(character, line.inkedWidth);
    }
    for (int moved = line.first; moved < character; moved++) line.width += WidthOf(moved, size);
    line.inkedWidth = line.width;
  };

  for (int i = 0; i < Count(); i++) {
    const float characterWidth = WidthOf(i, size);
    const bool isSpace = IsSpace(i);
    const bool canStartLine = style.wrap && !isSpace && !shaped[i].joined;
    // The word may be too long for the new line as well, so check that one, too.
    while (canStartLine && i > line.first && line.width + characterWidth > width + textTolerance) wrapBefore(i);

    line.width += characterWidth;
    if (!isSpace) line.inkedWidth = line.width;
    if (breaks[i] == LineBreak::Forced) {
      endLine(i + 1, line.width);
    } else if (breaks[i] == LineBreak::Allowed) {
      line.wordsEnd = i + 1;
      line.wordsWidth = line.inkedWidth;
    }
  }
  // Spaces at the end of the text count, but don't make a wrapped line wider than the area.
  const float lastWidth = style.wrap ? std::max(line.inkedWidth, std::min(line.width, width)) : line.width;
  endLine(Count(), lastWidth);
  return result;
}

// Returns the largest measurements of all letters in the line.
TextTypesetter::Extent TextTypesetter::ExtentOf(const Span& line, float size) const {
  Extent extent;
  auto include = [&](const Look& look) {
    const float lookSize = SizeOf(look, size);
    extent.capital = std::max(extent.capital, look.font->capitalHeight * lookSize);
    extent.descent = std::max(extent.descent, look.font->descent * lookSize);
    extent.height = std::max(extent.height, style.lineHeight * lookSize);
  };

  const bool isEmpty = line.first == line.end;  // then it's as high as the line feed before it
  if (isEmpty) include(line.first > 0 ? LookOf(line.first - 1) : looks[0]);
  for (int i = line.first; i < line.end; i++) {
    const bool isNewLook = i == line.first || marked.styleOf[i] != marked.styleOf[i - 1];
    if (isNewLook) include(LookOf(i));
  }
  return extent;
}

// Adds up the distances between the middles of the lines, and half a line at the top and at the bottom.
float TextTypesetter::HeightOf(const std::vector<Span>& lines, float size) const {
  Extent last = ExtentOf(lines.front(), size);
  float height = last.Full() / 2;
  for (size_t i = 1; i < lines.size(); i++) {
    const Extent next = ExtentOf(lines[i], size);
    height += (last.height + next.height) / 2;
    last = next;
  }
  return height + last.Full() / 2;
}

bool TextTypesetter::Fits(float size) const {
  const Wrapped text = Wrap(size, area.width);
  return !text.cutsWords && text.width <= area.width + textTolerance &&
         HeightOf(text.lines, size) <= area.height + textTolerance;
}

// Returns the width without wrapping, and the height at the area's width, both at the style's own size.
Vec2 TextTypesetter::PreferredSize(const std::vector<Span>& lines) const {
  const float width = Wrap(style.size, std::numeric_limits<float>::infinity()).width;
  const bool isShrunk = layout.size != style.size;
  if (!isShrunk) return {width, HeightOf(lines, style.size)};
  return {width, HeightOf(Wrap(style.size, area.width).lines, style.size)};
}

// Returns how many characters fit. The first line may be taller than the box, because text is still readable in a box
// that isn't quite tall enough.
int TextTypesetter::CountFitting(const std::vector<Span>& lines) const {
  Extent last = ExtentOf(lines.front(), layout.size);
  float height = last.Full() / 2;  // down to the middle of the line
  for (const Span& line : lines) {
    const Extent extent = ExtentOf(line, layout.size);
    const bool isFirstLine = line.first == 0;
    if (!isFirstLine) {
      height += (last.height + extent.height) / 2;
      const bool isBelowArea = height + extent.Full() / 2 > area.height + textTolerance;
      if (isBelowArea) return line.first;
    }
    last = extent;

    const int end = EndWithinArea(line);
    if (end < line.end) return end;
  }
  return Count();
}

// Returns the index of the first letter that is too far to the right, or else the end of the line.
int TextTypesetter::EndWithinArea(const Span& line) const {
  float x = 0;
  for (int i = line.first; i < line.end; i++) {
    x += WidthOf(i, layout.size);
    if (!IsSpace(i) && x > area.width + textTolerance) return i;
  }
  return line.end;
}

// Sets `shown`, the number of characters that are shown. If letters are cut off, also leaves out as many as "…" needs
// in the last line, and sets `dots`.
void TextTypesetter::CutOffText(const std::vector<Span>& lines) {
  shown = style.cutOff ? layout.fitting : Count();
  int nextLetter = shown;
  while (nextLetter < Count() && IsSpace(nextLetter)) nextLetter++;
  const bool isCutOff = nextLetter < Count();  // leaving out spaces alone needs no "…"
  if (shown == 0 || !isCutOff) return;

  const ShapedWord& dotsWord = ShapeWord(*LookOf(shown - 1).font, U"…");
  const float dotsWidth = dotsWord.characters.front().width * LetterSize(shown - 1, layout.size);
  const Span& lastLine = *std::ranges::find_if(lines, [&](const Span& line) { return line.end >= shown; });
  const std::optional<int> end = EndBeforeDots(lastLine, dotsWidth);
  if (!end) return;
  shown = *end;
  dots = dotsWidth;
}

// Returns where the last line has to end so that "…" fits after it, if there's room for that.
std::optional<int> TextTypesetter::EndBeforeDots(const Span& lastLine, float dotsWidth) const {
  std::optional<int> end;
  float x = 0;
  for (int i = lastLine.first; i < shown; i++) {
    x += WidthOf(i, layout.size);
    const bool canEndHere = !IsSpace(i) && !shaped[i + 1].joined;  // there is another one, because text is cut off
    if (canEndHere && x + dotsWidth <= area.width + textTolerance) end = i + 1;
  }
  return end;
}

// Returns the lines that aren't cut off, because the others don't affect the alignment. The last one includes "…".
std::vector<TextTypesetter::Span> TextTypesetter::VisibleLines(const std::vector<Span>& lines) const {
  std::vector<Span> visible = lines;
  const bool isCutOff = style.cutOff && layout.fitting < Count();
  if (!isCutOff) return visible;
  std::erase_if(visible, [&](const Span& line) { return line.first > 0 && line.first >= layout.fitting; });
  visible.back().width += dots;
  for (Span& line : visible) line.width = std::min(line.width, area.width);
  return visible;
}

void TextTypesetter::PlaceLines(const std::vector<Span>& lines) {
  const std::vector<Span> visible = VisibleLines(lines);
  const float top = area.Top() - (area.height - HeightOf(visible, layout.size)) * AlignmentFraction(style.align).y;
  float middle = 0, lastHeight = 0;
  for (size_t i = 0; i < lines.size(); i++) {
    // Lines that are cut off are placed, too, because every character has a position.
    const Span& line = i < visible.size() ? visible[i] : lines[i];
    const Extent extent = ExtentOf(line, layout.size);
    if (i == 0) middle = top - extent.Full() / 2;
    else middle = middle - (lastHeight + extent.height) / 2;
    lastHeight = extent.height;
    PlaceLine(line, extent, middle);
  }
  layout.bounds = BoundsOfLines(visible.size());
}

// Aligns the line to the left or right, or finds out how much its spaces have to grow. `middle` is the height of its
// middle.
void TextTypesetter::PlaceLine(const Span& line, const Extent& extent, float middle) {
  if (style.spread != TextJustification::None) growths.push_back(GrowthOfSpacesIn(line));
  const bool isSpread = !growths.empty() && growths.back() != 0;
  const float width = isSpread ? area.width : line.width;
  const float left = area.x + (area.width - width) * AlignmentFraction(style.align).x;
  layout.lines.push_back({.first = line.first,
                          .end = line.end,
                          .baseline = middle - extent.capital / 2,
                          .height = extent.height,
                          .left = left,
                          .right = left + width,
                          .bottom = middle - extent.Full() / 2,
                          .top = middle + extent.Full() / 2});
}

// Returns the rectangle around the first lines.
Rect TextTypesetter::BoundsOfLines(size_t count) const {
  const TextLine& first = layout.lines[0];
  Rect bounds = Rect::FromEdges(first.left, layout.lines[count - 1].bottom, first.right, first.top);
  for (size_t i = 1; i < count; i++) {
    const float left = std::min(bounds.Left(), layout.lines[i].left);
    const float right = std::max(bounds.Right(), layout.lines[i].right);
    bounds = Rect::FromEdges(left, bounds.Bottom(), right, bounds.Top());
  }
  return bounds;
}

// Returns how much to widen each space in the line. Non-breaking spaces keep their width, and trailing spaces don't
// count.
float TextTypesetter::GrowthOfSpacesIn(const Span& line) const {
  const int end = EndWithoutSpaces(line.first, line.end);
  const auto characters = marked.characters.begin();
  const int spaces = std::count(characters + line.first, characters + end, U' ');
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
      const float size = LetterSize(i, layout.size);
      const float descent = look.font->descent * size;
      const float capital = look.font->capitalHeight * size;
      const float bottom = line.baseline + Raised(look) - descent;
      float width = WidthOf(i, layout.size);
      if (!growths.empty() && marked.characters[i] == ' ') width += growths[row];
      layout.characters.push_back({{x, bottom, width, capital + 2 * descent}, int(row), shaped[i].joined});
      x += width;
    }
  }
}

void TextTypesetter::PlaceGlyphs() {
  layout.glyphs.reserve(glyphs.size());
  for (const ShapedGlyph& glyph : glyphs) {
    const int i = int(glyph.character);
    const float size = LetterSize(i, layout.size);
    if (size <= 0 || i >= shown) continue;
    const TextCharacter& character = layout.characters[i];
    const float baseline = layout.lines[character.line].baseline + Raised(LookOf(i));
    const Vec2 pen = {character.box.x + glyph.x * size, baseline + glyph.y * size};
    layout.glyphs.push_back({glyph.font, glyph.glyph, i, pen, size, MarkOf(i).color});
  }
}

// Adds "…" if text is cut off. It has the style of the last letter before it.
void TextTypesetter::PlaceDots() {
  if (dots == 0) return;
  const int last = shown - 1;
  const TextCharacter& character = layout.characters[last];
  const Look& look = LookOf(last);
  const float size = LetterSize(last, layout.size);
  const Vec2 start = {character.box.Right(), layout.lines[character.line].baseline + Raised(look)};
  for (const ShapedGlyph& glyph : ShapeWord(*look.font, U"…").glyphs) {
    const Vec2 pen = start + Vec2(glyph.x, glyph.y) * size;
    layout.glyphs.push_back({glyph.font, glyph.glyph, last, pen, size, MarkOf(last).color});
  }
}

// Adds highlights, underlines and lines through letters. Trailing spaces have none.
void TextTypesetter::PlaceStrokes() {
  const bool isPlain = style.letters == Lettering() && marked.styles.size() == 1;
  if (isPlain) return;
  for (const TextLine& line : layout.lines) {
    const int lineEnd = EndWithoutSpaces(line.first, std::min(line.end, shown));
    if (style.letters.highlighted && lineEnd > line.first) AddMarker(line.first, lineEnd);
    for (int first = line.first; first < lineEnd;) {
      const int end = EndOfStyle(first, lineEnd);
      AddStrokesTo(first, end);
      first = end;
    }
  }
}

int TextTypesetter::EndOfStyle(int first, int lineEnd) const {
  int end = first;
  while (end < lineEnd && marked.styleOf[end] == marked.styleOf[first]) end++;
  return end;
}

// Underlines or strikes out characters that have the same style.
void TextTypesetter::AddStrokesTo(int first, int end) {
  const MarkedStyle& mark = MarkOf(first);
  const Font& font = *LookOf(first).font;
  const std::optional<Color> underlineColor = mark.underlineColor ? mark.underlineColor : mark.color;
  if (style.letters.underlined || mark.underlined) AddStroke(first, end, -font.underline, underlineColor);
  if (style.letters.struck || mark.struck) AddStroke(first, end, StrikethroughHeight(font), mark.color);
}

// `middle` is the stroke's height above the baseline, as a fraction of the text size.
void TextTypesetter::AddStroke(int first, int end, float middle, std::optional<Color> color) {
  const Look& look = LookOf(first);
  const TextCharacter& firstCharacter = layout.characters[first];
  const float left = firstCharacter.box.x;
  const float width = layout.characters[end - 1].box.Right() - left;
  const Vec2 baseline(left, layout.lines[firstCharacter.line].baseline + Raised(look));
  const float size = SizeOf(look, layout.size) * style.letters.Size();

  TextStroke stroke = StrokeAt(*look.font, size, baseline, width, middle);
  stroke.character = first;
  stroke.color = color;
  layout.strokes.push_back(stroke);
}

void TextTypesetter::AddMarker(int first, int end) {
  const TextLine& line = layout.lines[layout.characters[first].line];
  const float left = layout.characters[first].box.x;
  const float right = layout.characters[end - 1].box.Right();
  layout.strokes.push_back(HighlightBehind(Rect::FromEdges(left, line.bottom, right, line.top)));
}

TextLayout::TextLayout(std::string_view text, const TextStyle& style, const Rect& area) {
  TextTypesetter(*this, text, style, area).Set();
}
