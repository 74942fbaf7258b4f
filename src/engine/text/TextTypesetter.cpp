// Fills a TextLayout: chooses the text size, cuts off what doesn't fit, and places everything.
#include <algorithm>
#include <limits>

#include "engine/text/MeasuredText.h"
#include "engine/text/TextFitting.h"
#include "engine/text/TextLayout.h"

class TextTypesetter {
 public:
  TextTypesetter(TextLayout& layout, std::string_view text, const TextStyle& style, const Rect& area)
      : layout(layout), style(style), area(area), text(text, style) {}

  void Set();

 private:
  using Line = MeasuredText::Line;
  // The part of the text that is shown. If letters are cut off after it, there is room for "…".
  struct ShownPart {
    int end = 0;          // its number of characters
    float dotsWidth = 0;  // the width of "…", or 0 if there is none
  };

  // Choosing the size, and what to show
  bool Fits(float size) const;
  Vec2 PreferredSize(const std::vector<Line>& lines) const;
  int CountFitting(const std::vector<Line>& lines) const;
  int EndWithinArea(const Line& line) const;
  ShownPart ChooseShownPart(const std::vector<Line>& lines) const;
  std::optional<int> EndBeforeDots(const Line& lastLine, int fittingEnd, float dotsWidth) const;
  std::vector<Line> VisibleLines(const std::vector<Line>& lines) const;

  // Placing it
  void PlaceLines(const std::vector<Line>& lines);
  void PlaceLine(const Line& line, const MeasuredText::Extent& extent, float middle);
  float GrowthOfSpacesIn(const Line& line) const;
  Rect BoundsOfLines(size_t count) const;
  float BaselineOf(int i, const TextLine& line) const;
  void PlaceCharacters();
  void PlaceGlyphs();
  void PlaceDots();

  // Underlines and the like
  void PlaceStrokes();
  void AddStrokesTo(int first, int end);
  void AddStroke(int first, int end, float middle, std::optional<Color> color);
  void AddMarker(int first, int end);

  TextLayout& layout;
  const TextStyle& style;
  const Rect area;
  const MeasuredText text;
  std::vector<float> growths;  // how much the spaces in each line grow, if they are spread
  ShownPart shown;
};

void TextTypesetter::Set() {
  layout.size = FitFontSize(style, [&](float size) { return Fits(size); });
  const std::vector<Line> lines = text.Wrap(layout.size, area.width).lines;
  layout.fitting = CountFitting(lines);
  shown = ChooseShownPart(lines);
  if (text.Count() > 0) layout.preferred = PreferredSize(lines);

  PlaceLines(lines);
  PlaceCharacters();
  PlaceGlyphs();
  PlaceDots();
  PlaceStrokes();
  const Vec2 correction = CentringCorrection(style, area, layout.glyphs, layout.lines.front().baseline);
  if (correction != Vec2()) layout.Move(correction);
}

bool TextTypesetter::Fits(float size) const {
  const MeasuredText::Wrapped wrapped = text.Wrap(size, area.width);
  return !wrapped.cutsWords && wrapped.width <= area.width + textTolerance &&
         text.HeightOf(wrapped.lines, size) <= area.height + textTolerance;
}

// Returns the width without wrapping, and the height at the area's width, both at the style's own size.
Vec2 TextTypesetter::PreferredSize(const std::vector<Line>& lines) const {
  const float width = text.Wrap(style.size, std::numeric_limits<float>::infinity()).width;
  const bool isShrunk = layout.size != style.size;
  if (!isShrunk) return {width, text.HeightOf(lines, style.size)};
  return {width, text.HeightOf(text.Wrap(style.size, area.width).lines, style.size)};
}

// Returns how many characters fit. The first line may be taller than the box, because text is still readable in a box
// that isn't quite tall enough.
int TextTypesetter::CountFitting(const std::vector<Line>& lines) const {
  MeasuredText::Extent last = text.ExtentOf(lines.front(), layout.size);
  float height = last.Full() / 2;  // down to the middle of the line
  for (const Line& line : lines) {
    const MeasuredText::Extent extent = text.ExtentOf(line, layout.size);
    const bool isFirstLine = line.first == 0;
    if (!isFirstLine) {
      height += last.DistanceTo(extent);
      const bool isBelowArea = height + extent.Full() / 2 > area.height + textTolerance;
      if (isBelowArea) return line.first;
    }
    last = extent;

    const int end = EndWithinArea(line);
    if (end < line.end) return end;
  }
  return text.Count();
}

// Returns the index of the first letter that is too far to the right, or else the end of the line.
int TextTypesetter::EndWithinArea(const Line& line) const {
  float x = 0;
  for (int i = line.first; i < line.end; i++) {
    x += text.WidthOf(i, layout.size);
    if (!text.IsSpace(i) && x > area.width + textTolerance) return i;
  }
  return line.end;
}

// Returns the part that fits. If letters are missing after it, shortens it to make room for "…", which isn't needed if
// only spaces are missing.
TextTypesetter::ShownPart TextTypesetter::ChooseShownPart(const std::vector<Line>& lines) const {
  const int fittingEnd = style.cutOff ? layout.fitting : text.Count();
  int nextLetter = fittingEnd;
  while (nextLetter < text.Count() && text.IsSpace(nextLetter)) nextLetter++;
  const bool needsDots = nextLetter < text.Count();
  if (fittingEnd == 0 || !needsDots) return {fittingEnd};

  const int last = fittingEnd - 1;
  const ShapedWord& dots = ShapeWord(text.FontOf(last), U"…");
  const float dotsWidth = dots.characters.front().width * text.LetterSize(last, layout.size);
  const Line& lastLine = *std::ranges::find_if(lines, [&](const Line& line) { return line.end >= fittingEnd; });
  const std::optional<int> end = EndBeforeDots(lastLine, fittingEnd, dotsWidth);
  if (!end) return {fittingEnd};
  return {*end, dotsWidth};
}

// Returns where the last line has to end so that "…" fits after it, if there's room for that.
std::optional<int> TextTypesetter::EndBeforeDots(const Line& lastLine, int fittingEnd, float dotsWidth) const {
  std::optional<int> end;
  float x = 0;
  for (int i = lastLine.first; i < fittingEnd; i++) {
    x += text.WidthOf(i, layout.size);
    const bool canEndHere = !text.IsSpace(i) && !text.IsJoined(i + 1);  // there is another one, because text is cut off
    if (canEndHere && x + dotsWidth <= area.width + textTolerance) end = i + 1;
  }
  return end;
}

// Returns the lines that aren't cut off, because the others don't affect the alignment. The last one is widened by "…".
// The letters that "…" replaces still count, because they keep their positions.
std::vector<MeasuredText::Line> TextTypesetter::VisibleLines(const std::vector<Line>& lines) const {
  std::vector<Line> visible = lines;
  const bool isCutOff = style.cutOff && layout.fitting < text.Count();
  if (!isCutOff) return visible;
  std::erase_if(visible, [&](const Line& line) { return line.first > 0 && line.first >= layout.fitting; });
  visible.back().width += shown.dotsWidth;
  for (Line& line : visible) line.width = std::min(line.width, area.width);
  return visible;
}

void TextTypesetter::PlaceLines(const std::vector<Line>& lines) {
  const std::vector<Line> visible = VisibleLines(lines);
  const float top = area.Top() - (area.height - text.HeightOf(visible, layout.size)) * AlignmentFraction(style.align).y;
  float middle = 0;
  MeasuredText::Extent last;
  for (size_t i = 0; i < lines.size(); i++) {
    // Lines that are cut off are placed, too, because every character has a position.
    const Line& line = i < visible.size() ? visible[i] : lines[i];
    const MeasuredText::Extent extent = text.ExtentOf(line, layout.size);
    if (i == 0) middle = top - extent.Full() / 2;
    else middle -= last.DistanceTo(extent);
    last = extent;
    PlaceLine(line, extent, middle);
  }
  layout.bounds = BoundsOfLines(visible.size());
}

// Aligns the line to the left or right, or finds out how much its spaces have to grow. `middle` is the height of its
// middle.
void TextTypesetter::PlaceLine(const Line& line, const MeasuredText::Extent& extent, float middle) {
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
float TextTypesetter::GrowthOfSpacesIn(const Line& line) const {
  const int end = text.EndWithoutSpaces(line.first, line.end);
  const auto characters = text.Characters().begin();
  const int spaces = std::count(characters + line.first, characters + end, U' ');
  return ExtraSpaceWidth(style, area.width - line.width, spaces, text.EndsParagraph(line.end));
}

// Returns the height of the baseline on which this character stands. Raised and lowered letters have their own.
float TextTypesetter::BaselineOf(int i, const TextLine& line) const {
  return line.baseline + style.letters.Height() * text.FontOf(i).capitalHeight * text.SizeByMarks(i, layout.size);
}

void TextTypesetter::PlaceCharacters() {
  layout.characters.reserve(text.Characters().size());
  for (size_t row = 0; row < layout.lines.size(); row++) {
    const TextLine& line = layout.lines[row];
    float x = line.left;
    for (int i = line.first; i < line.end; i++) {
      const Font& font = text.FontOf(i);
      const float size = text.LetterSize(i, layout.size);
      const float descent = font.descent * size;
      const float capital = font.capitalHeight * size;
      const float bottom = BaselineOf(i, line) - descent;
      float width = text.WidthOf(i, layout.size);
      if (!growths.empty() && text.Characters()[i] == ' ') width += growths[row];
      layout.characters.push_back({{x, bottom, width, capital + 2 * descent}, int(row), text.IsJoined(i)});
      x += width;
    }
  }
}

void TextTypesetter::PlaceGlyphs() {
  layout.glyphs.reserve(text.Glyphs().size());
  for (const ShapedGlyph& glyph : text.Glyphs()) {
    const int i = int(glyph.character);
    const float size = text.LetterSize(i, layout.size);
    if (size <= 0 || i >= shown.end) continue;
    const TextCharacter& character = layout.characters[i];
    const float baseline = BaselineOf(i, layout.lines[character.line]);
    const Vec2 pen = {character.box.x + glyph.x * size, baseline + glyph.y * size};
    layout.glyphs.push_back({glyph.font, glyph.glyph, i, pen, size, text.MarkOf(i).color});
  }
}

// Adds "…" if text is cut off. It has the style of the last letter before it.
void TextTypesetter::PlaceDots() {
  if (shown.dotsWidth == 0) return;
  const int last = shown.end - 1;
  const TextCharacter& character = layout.characters[last];
  const float size = text.LetterSize(last, layout.size);
  const Vec2 start = {character.box.Right(), BaselineOf(last, layout.lines[character.line])};
  for (const ShapedGlyph& glyph : ShapeWord(text.FontOf(last), U"…").glyphs) {
    const Vec2 pen = start + Vec2(glyph.x, glyph.y) * size;
    layout.glyphs.push_back({glyph.font, glyph.glyph, last, pen, size, text.MarkOf(last).color});
  }
}

// Adds highlights, underlines and lines through letters. Trailing spaces have none.
void TextTypesetter::PlaceStrokes() {
  const bool isPlain = style.letters == Lettering() && !text.HasMarks();
  if (isPlain) return;
  for (const TextLine& line : layout.lines) {
    const int lineEnd = text.EndWithoutSpaces(line.first, std::min(line.end, shown.end));
    if (style.letters.highlighted && lineEnd > line.first) AddMarker(line.first, lineEnd);
    for (int first = line.first; first < lineEnd;) {
      const int end = text.EndOfMark(first, lineEnd);
      AddStrokesTo(first, end);
      first = end;
    }
  }
}

// Underlines or strikes out characters that have the same style.
void TextTypesetter::AddStrokesTo(int first, int end) {
  const MarkedStyle& mark = text.MarkOf(first);
  const Font& font = text.FontOf(first);
  const std::optional<Color> underlineColor = mark.underlineColor ? mark.underlineColor : mark.color;
  if (style.letters.underlined || mark.underlined) AddStroke(first, end, -font.underline, underlineColor);
  if (style.letters.struck || mark.struck) AddStroke(first, end, StrikethroughHeight(font), mark.color);
}

// `middle` is the stroke's height above the baseline, as a fraction of the text size.
void TextTypesetter::AddStroke(int first, int end, float middle, std::optional<Color> color) {
  const TextCharacter& firstCharacter = layout.characters[first];
  const float left = firstCharacter.box.x;
  const float width = layout.characters[end - 1].box.Right() - left;
  const Vec2 baseline(left, BaselineOf(first, layout.lines[firstCharacter.line]));
  const float size = text.SizeByMarks(first, layout.size) * style.letters.Size();

  TextStroke stroke = StrokeAt(text.FontOf(first), size, baseline, width, middle);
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
