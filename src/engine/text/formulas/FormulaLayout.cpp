#include "engine/text/formulas/FormulaLayout.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "engine/text/LineBreaks.h"
#include "engine/text/TextFitting.h"
#include "engine/text/formulas/FormulaBox.h"

// Adds a copy of the part for each run of letters that have the same size.
static void AddRunsOfSameSize(Formula& formula, FormulaPart part, const std::vector<float>& letterSizes) {
  const std::u32string letters = std::exchange(part.text, {});
  for (size_t i = 0; i < letters.size(); i++) {
    const bool beginsRun = i == 0 || letterSizes[i] != letterSizes[i - 1];
    if (beginsRun) {
      part.letterSize = letterSizes[i];
      formula.push_back(part);
    }
    formula.back().text += letters[i];
  }
}

// Changes the case of all text in the formula. Small capitals become separate parts, because they have a different
// size.
static Formula WithLetterCase(const Formula& formula, Lettering::Case letterCase) {
  if (letterCase == Lettering::Case::AsWritten) return formula;

  Formula result;
  for (FormulaPart part : formula) {
    part.inner = WithLetterCase(part.inner, letterCase);
    part.below = WithLetterCase(part.below, letterCase);
    const std::vector<float> letterSizes = ApplyCaseAndGetSizes(part.text, letterCase);
    const bool haveAllSameSize = letterSizes.empty();
    if (haveAllSameSize) result.push_back(part);
    else AddRunsOfSameSize(result, part, letterSizes);
  }
  return result;
}

// Cuts the text into pieces that mustn't be broken, and fills the lines with them.
class FormulaTypesetter {
 public:
  FormulaTypesetter(FormulaLayout& layout, std::string_view text, const TextStyle& style, const Rect& area)
      : layout(layout), style(style), area(area), font(Fonts::Get(style.font, style.bold, style.italic)) {
    CutIntoPieces(WithLetterCase(ParseFormula(text), style.letters.letterCase));
  }

  void Set();

 private:
  struct Piece {
    Formula formula;
    int spaces = 0;  // trailing
    bool endsLine = false;
  };
  struct Line {
    FormulaBox box;
    float inkedWidth = 0;       // without trailing spaces
    std::vector<float> spaces;  // where they begin, except for trailing ones
    bool endsParagraph = false;

    void Append(const FormulaBox& piece, float pieceInkedWidth);
  };
  struct Lines {
    std::vector<Line> lines;
    std::vector<float> middles;  // of the capitals, measured down from the top of the first line
    float width = 0, height = 0;
  };

  void CutIntoPieces(const Formula& formula);
  FormulaBox MakePiece(const Piece& piece, float size) const;
  Lines Fill(float size, float width) const;
  void PlaceMiddles(Lines& lines, float size) const;
  static void CutStrokesBeforeTrailingSpaces(Line& line);
  void Spread(Line& line) const;
  void Highlight(Line& line) const;
  void Place(Lines lines);

  FormulaLayout& layout;
  const TextStyle& style;
  const Rect area;
  const Font& font;
  std::vector<Piece> pieces;
};

// Adds a letter of `part` to the last part of the formula if it has the same size. Otherwise, adds a new part.
static void AddLetter(Formula& formula, const FormulaPart& part, char32_t letter) {
  const bool continuesText =
      !formula.empty() && formula.back().kind == part.kind && formula.back().letterSize == part.letterSize;
  if (!continuesText) formula.push_back({.kind = part.kind, .letterSize = part.letterSize});
  formula.back().text += letter;
}

static int CountTrailingSpaces(std::u32string_view text) {
  auto isSpace = [](char32_t c) { return c <= ' ' && c != '\n'; };
  int count = 0;
  for (; !text.empty() && isSpace(text.back()); text.remove_suffix(1)) count++;
  return count;
}

void FormulaTypesetter::CutIntoPieces(const Formula& formula) {
  // To find the line breaks, write the formula as plain text. A fraction, a power or a gap counts as a digit, so it
  // stays with a "3" before it or a "," after it.
  std::u32string plainText;
  std::vector<const FormulaPart*> partOf;  // for each character of `plainText`
  for (const FormulaPart& part : formula) {
    plainText += part.kind == FormulaPart::Kind::Text ? part.text : U"0";
    partOf.resize(plainText.size(), &part);
  }
  const std::vector<LineBreak> breaks = FindLineBreaks(plainText);

  Piece piece;
  for (size_t i = 0; i < plainText.size(); i++) {
    const FormulaPart& part = *partOf[i];
    if (part.kind == FormulaPart::Kind::Text) AddLetter(piece.formula, part, plainText[i]);
    else piece.formula.push_back(part);

    const size_t end = i + 1;
    const bool endsPiece = breaks[i] != LineBreak::No || end == plainText.size();
    if (!endsPiece) continue;
    piece.spaces = CountTrailingSpaces(std::u32string_view(plainText).substr(0, end));
    piece.endsLine = breaks[i] == LineBreak::Forced;
    pieces.push_back(std::exchange(piece, {}));
  }
}

// Only underlines and strikes out words, not fractions, which have a line of their own.
FormulaBox FormulaTypesetter::MakePiece(const Piece& piece, float size) const {
  const Lettering& letters = style.letters;
  if (letters == Lettering()) return MakeFormulaBox(piece.formula, font, size);

  const float letterSize = size * letters.Size();
  FormulaBox row;
  for (const FormulaPart& part : piece.formula) {
    FormulaBox box = MakeFormulaBox({&part, 1}, font, letterSize);
    const bool isText = part.kind == FormulaPart::Kind::Text;
    auto addStroke = [&](float height) { box.strokes.push_back(StrokeAt(font, letterSize, {}, box.width, height)); };
    if (letters.underlined && isText) addStroke(-font.underline);
    if (letters.struck && isText) addStroke(StrikethroughHeight(font));
    row.Append(box);
  }

  FormulaBox raised;
  raised.Add(row, {0, letters.Height() * font.capitalHeight * size});
  raised.width = row.width;
  return raised;
}

void FormulaTypesetter::Line::Append(const FormulaBox& piece, float pieceInkedWidth) {
  // Spaces that were at the end of the line are now within it.
  const bool followsSpaces = box.width > inkedWidth;
  if (followsSpaces) spaces.push_back(inkedWidth);
  inkedWidth = box.width + pieceInkedWidth;
  box.Append(piece);
}

// Fills lines of this width with the pieces, and finds their heights.
FormulaTypesetter::Lines FormulaTypesetter::Fill(float size, float width) const {
  Lines result;
  result.lines.emplace_back();
  bool beginsLine = true;
  for (const Piece& piece : pieces) {
    const FormulaBox box = MakePiece(piece, size);
    const float inkedWidth = box.width - float(piece.spaces) * font.space * size * style.letters.Size();
    const bool isTooWide = result.lines.back().box.width + inkedWidth > width + textTolerance;
    if (style.wrap && !beginsLine && isTooWide) result.lines.emplace_back();

    Line& line = result.lines.back();
    line.Append(box, inkedWidth);
    line.endsParagraph = piece.endsLine || &piece == &pieces.back();
    result.width = std::max(result.width, line.inkedWidth);

    beginsLine = piece.endsLine;
    if (piece.endsLine) result.lines.emplace_back();
  }
  PlaceMiddles(result, size);
  return result;
}

// Moves lines with fractions further apart if necessary.
void FormulaTypesetter::PlaceMiddles(Lines& lines, float size) const {
  const float halfCapital = font.capitalHeight * size / 2;
  const float halfLine = halfCapital + font.descent * size;
  const float minSpace = size * 0.1f;
  float below = 0;  // how far the last line reaches below its middle
  for (const Line& line : lines.lines) {
    const float above = std::max(halfLine, line.box.top - halfCapital);
    const float step = std::max(style.lineHeight * size, below + above + minSpace);
    const bool isFirst = lines.middles.empty();
    lines.middles.push_back(isFirst ? above : lines.middles.back() + step);
    below = std::max(halfLine, halfCapital - line.box.bottom);
  }
  lines.height = lines.middles.back() + below;
}

void FormulaTypesetter::Set() {
  auto fits = [&](float size) {
    const Lines lines = Fill(size, area.width);
    return lines.width <= area.width + textTolerance && lines.height <= area.height + textTolerance;
  };
  layout.size = FitFontSize(style, fits);
  Place(Fill(layout.size, area.width));
  if (pieces.empty()) return;
  const float width = Fill(style.size, std::numeric_limits<float>::infinity()).width;
  const float height = Fill(style.size, area.width).height;
  layout.preferred = {width, height};
}

void FormulaTypesetter::CutStrokesBeforeTrailingSpaces(Line& line) {
  for (TextStroke& stroke : line.box.strokes) {
    const float right = std::min(stroke.box.Right(), line.inkedWidth);
    stroke.box.width = right - stroke.box.x;
  }
}

// Widens the spaces, and moves everything after them to the right.
void FormulaTypesetter::Spread(Line& line) const {
  const float freeWidth = area.width - line.inkedWidth;
  const float growth = ExtraSpaceWidth(style, freeWidth, int(line.spaces.size()), line.endsParagraph);
  auto moved = [&](float x) {
    const auto spacesBefore = std::ranges::count_if(line.spaces, [x](float space) { return space < x; });
    return x + growth * float(spacesBefore);
  };

  for (TextGlyph& glyph : line.box.glyphs) glyph.position.x = moved(glyph.position.x);
  for (Rect& gap : line.box.gaps) gap.x = moved(gap.x);
  for (TextStroke& stroke : line.box.strokes) {
    const float left = moved(stroke.box.x);
    const float right = moved(stroke.box.Right());
    stroke.box = {left, stroke.box.y, right - left, stroke.box.height};
  }
  line.inkedWidth = moved(line.inkedWidth);
}

// Makes the highlight high enough for fractions, but not for gaps.
void FormulaTypesetter::Highlight(Line& line) const {
  if (line.inkedWidth == 0) return;
  const Rect ink = InkBounds(line.box.glyphs);
  const float descent = font.descent * layout.size;
  const float ascent = descent + font.capitalHeight * layout.size;
  const float bottom = std::min(-descent, ink.Bottom());
  const float top = std::max(ascent, ink.Top());
  const TextStroke highlight = HighlightBehind(Rect::FromEdges(0, bottom, line.inkedWidth, top));
  line.box.strokes.insert(line.box.strokes.begin(), highlight);
}

void FormulaTypesetter::Place(Lines lines) {
  const Vec2 alignment = AlignmentFraction(style.align);
  const float top = area.Top() - (area.height - lines.height) * alignment.y;
  auto baselineOf = [&](size_t line) { return top - lines.middles[line] - font.capitalHeight * layout.size / 2; };
  FormulaBox text;
  float width = 0;
  for (size_t i = 0; i < lines.lines.size(); i++) {
    Line& line = lines.lines[i];
    if (style.letters.underlined || style.letters.struck) CutStrokesBeforeTrailingSpaces(line);
    if (style.spread != TextJustification::None) Spread(line);
    if (style.letters.highlighted) Highlight(line);
    text.Add(line.box, {area.x + (area.width - line.inkedWidth) * alignment.x, baselineOf(i)});
    width = std::max(width, line.inkedWidth);
  }

  const Vec2 correction = CentringCorrection(style, area, text.glyphs, baselineOf(0));
  if (correction != Vec2()) text.Move(correction);
  const float left = area.x + (area.width - width) * alignment.x;
  layout.bounds = {left + correction.x, top - lines.height + correction.y, width, lines.height};
  layout.glyphs = std::move(text.glyphs);
  layout.strokes = std::move(text.strokes);
  layout.gaps = std::move(text.gaps);
  layout.lineCount = int(lines.lines.size());
}

FormulaLayout::FormulaLayout(std::string_view text, const TextStyle& style, const Rect& area) {
  FormulaTypesetter(*this, text, style, area).Set();
}
