#include "engine/text/formulas/FormulaLayout.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "engine/text/LineBreaks.h"
#include "engine/text/TextFitting.h"
#include "engine/text/formulas/FormulaBox.h"

// Changes the case of all text in the formula. Small capitals become separate parts, because they have a different
// size.
static Formula WithLetterCase(const Formula& formula, Lettering::Case letterCase) {
  if (letterCase == Lettering::Case::AsWritten) return formula;
  Formula result;
  for (FormulaPart part : formula) {
    part.inner = WithLetterCase(part.inner, letterCase);
    part.below = WithLetterCase(part.below, letterCase);
    std::u32string text = std::exchange(part.text, {});
    const std::vector<float> sizes = ApplyCaseAndGetSizes(text, letterCase);
    size_t first = 0;
    auto add = [&](size_t end) {
      part.text = text.substr(first, end - first);
      part.letterSize = sizes.empty() ? 1 : sizes[first];
      result.push_back(part);
      first = end;
    };
    for (size_t i = 1; i < sizes.size(); i++) {
      if (sizes[i] != sizes[first]) add(i);
    }
    add(text.size());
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
  void Spread(Line& line) const;
  void Highlight(Line& line) const;
  void Place(Lines lines);

  FormulaLayout& layout;
  const TextStyle& style;
  const Rect area;
  const Font& font;
  std::vector<Piece> pieces;
};

// For line breaks, a fraction, a power or a gap counts as a digit, so it stays with a "3" before it or a "," after it.
void FormulaTypesetter::CutIntoPieces(const Formula& formula) {
  std::u32string flow;
  for (const FormulaPart& part : formula) flow += part.kind == FormulaPart::Kind::Text ? part.text : U"0";
  std::vector<LineBreak> breaks = FindLineBreaks(flow);

  size_t at = 0;
  Piece piece;
  auto step = [&] {  // moves on by one character of `flow`
    LineBreak end = breaks[at++];
    if (end == LineBreak::No && at < flow.size()) return;
    for (size_t i = at; i > 0 && flow[i - 1] <= ' ' && flow[i - 1] != '\n'; i--) piece.spaces++;
    piece.endsLine = end == LineBreak::Forced;
    pieces.push_back(std::exchange(piece, {}));
  };
  for (const FormulaPart& part : formula) {
    if (part.kind != FormulaPart::Kind::Text) {
      piece.formula.push_back(part);
      step();
      continue;
    }
    for (char32_t c : part.text) {
      if (piece.formula.empty() || piece.formula.back().kind != part.kind ||
          piece.formula.back().letterSize != part.letterSize) {
        piece.formula.push_back({.kind = part.kind, .letterSize = part.letterSize});
      }
      piece.formula.back().text += c;
      step();
    }
  }
}

// Only underlines and strikes out words, not fractions, which have a line of their own.
FormulaBox FormulaTypesetter::MakePiece(const Piece& piece, float size) const {
  const Lettering& letters = style.letters;
  if (letters == Lettering()) return MakeFormulaBox(piece.formula, font, size);
  const float height = letters.Height() * font.capitalHeight * size;
  size *= letters.Size();
  FormulaBox row, raised;
  for (const FormulaPart& part : piece.formula) {
    FormulaBox box = MakeFormulaBox({&part, 1}, font, size);
    auto draw = [&](float middle) { box.strokes.push_back(StrokeAt(font, size, {}, box.width, middle)); };
    if (letters.underlined && part.kind == FormulaPart::Kind::Text) draw(-font.underline);
    if (letters.struck && part.kind == FormulaPart::Kind::Text) draw(StrikethroughHeight(font));
    row.Append(box);
  }
  raised.Add(row, {0, height});
  raised.width = row.width;
  return raised;
}

FormulaTypesetter::Lines FormulaTypesetter::Fill(float size, float width) const {
  Lines result;
  result.lines.emplace_back();
  bool begins = true;
  for (const Piece& piece : pieces) {
    FormulaBox box = MakePiece(piece, size);
    float inked = box.width - float(piece.spaces) * font.space * size * style.letters.Size();
    if (style.wrap && !begins && result.lines.back().box.width + inked > width + 0.05f) result.lines.emplace_back();
    Line& line = result.lines.back();
    if (line.box.width > line.inkedWidth) line.spaces.push_back(line.inkedWidth);
    line.endsParagraph = piece.endsLine || &piece == &pieces.back();
    line.inkedWidth = line.box.width + inked;
    line.box.Append(box);
    result.width = std::max(result.width, line.inkedWidth);
    begins = piece.endsLine;
    if (piece.endsLine) result.lines.emplace_back();
  }
  PlaceMiddles(result, size);
  return result;
}

// Moves lines with fractions further apart if necessary.
void FormulaTypesetter::PlaceMiddles(Lines& lines, float size) const {
  float capital = font.capitalHeight * size / 2, half = capital + font.descent * size, below = 0;
  for (const Line& line : lines.lines) {
    float above = std::max(half, line.box.top - capital);
    float step = std::max(style.lineHeight * size, below + above + size * 0.1f);
    lines.middles.push_back(lines.middles.empty() ? above : lines.middles.back() + step);
    below = std::max(half, capital - line.box.bottom);
  }
  lines.height = lines.middles.back() + below;
}

void FormulaTypesetter::Set() {
  auto fits = [&](float size) {
    Lines lines = Fill(size, area.width);
    return lines.width <= area.width + 0.05f && lines.height <= area.height + 0.05f;
  };
  layout.size = FitFontSize(style, fits);
  Place(Fill(layout.size, area.width));
  if (!pieces.empty()) {
    layout.preferred = {Fill(style.size, std::numeric_limits<float>::infinity()).width,
                        Fill(style.size, area.width).height};
  }
}

// Widens the spaces, and moves everything after them to the right. Trailing spaces aren't underlined.
void FormulaTypesetter::Spread(Line& line) const {
  const float growth =
      ExtraSpaceWidth(style, area.width - line.inkedWidth, int(line.spaces.size()), line.endsParagraph);
  auto moved = [&](float x) {
    return x + growth * float(std::ranges::count_if(line.spaces, [x](float space) { return space < x; }));
  };
  const float end = moved(line.inkedWidth);
  for (TextGlyph& glyph : line.box.glyphs) glyph.position.x = moved(glyph.position.x);
  for (Rect& gap : line.box.gaps) gap.x = moved(gap.x);
  for (TextStroke& stroke : line.box.strokes) {
    const float left = moved(stroke.box.x), right = std::min(moved(stroke.box.Right()), end);
    stroke.box = {left, stroke.box.y, right - left, stroke.box.height};
  }
  line.inkedWidth = end;
}

// Makes the highlight high enough for fractions, but not for gaps.
void FormulaTypesetter::Highlight(Line& line) const {
  if (line.inkedWidth == 0) return;
  const Rect ink = InkBounds(line.box.glyphs);
  const float descent = font.descent * layout.size, ascent = descent + font.capitalHeight * layout.size;
  const Rect letters =
      Rect::FromEdges(0, std::min(-descent, ink.Bottom()), line.inkedWidth, std::max(ascent, ink.Top()));
  line.box.strokes.insert(line.box.strokes.begin(), HighlightBehind(letters));
}

void FormulaTypesetter::Place(Lines lines) {
  Vec2 share = AlignmentFraction(style.align);
  float top = area.Top() - (area.height - lines.height) * share.y, width = 0;
  auto baselineOf = [&](size_t line) { return top - lines.middles[line] - font.capitalHeight * layout.size / 2; };
  FormulaBox all;
  for (size_t i = 0; i < lines.lines.size(); i++) {
    Line& line = lines.lines[i];
    if (style.spread != TextJustification::None || style.letters != Lettering()) Spread(line);
    if (style.letters.highlighted) Highlight(line);
    all.Add(line.box, {area.x + (area.width - line.inkedWidth) * share.x, baselineOf(i)});
    width = std::max(width, line.inkedWidth);
  }
  const Vec2 way = CentringCorrection(style, area, all.glyphs, baselineOf(0));
  if (way != Vec2()) {
    FormulaBox moved;
    moved.Add(all, way);
    all = std::move(moved);
  }
  layout.glyphs = std::move(all.glyphs);
  layout.strokes = std::move(all.strokes);
  layout.gaps = std::move(all.gaps);
  layout.lineCount = int(lines.lines.size());
  layout.bounds = {area.x + (area.width - width) * share.x + way.x, top - lines.height + way.y, width, lines.height};
}

FormulaLayout::FormulaLayout(std::string_view text, const TextStyle& style, const Rect& area) {
  FormulaTypesetter(*this, text, style, area).Set();
}
