#include "engine/text/formulas/FormulaLayout.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "engine/text/LineBreaks.h"
#include "engine/text/TextFitting.h"
#include "engine/text/formulas/FormulaBox.h"

// Cuts the text into pieces that stay whole, and fills the lines with them.
class FormulaSetter {
 public:
  FormulaSetter(FormulaLayout& layout, std::string_view text, const TextStyle& style, const Rect& area)
      : layout(layout), style(style), area(area), font(Fonts::Get(style.font, style.bold, style.italic)) {
    CutIntoPieces(ReadFormula(text));
  }

  void Set();

 private:
  struct Piece {
    Formula formula;
    int spaces = 0;  // at its end
    bool endsLine = false;
  };
  struct Line {
    FormulaBox box;
    float inkedWidth = 0;  // without the spaces at the end
  };
  struct Lines {
    std::vector<Line> lines;
    std::vector<float> middles;  // of the capitals, below the top of the first line
    float width = 0, height = 0;
  };

  void CutIntoPieces(const Formula& formula);
  Lines Fill(float size, float width) const;
  void PlaceMiddles(Lines& lines, float size) const;
  void Place(const Lines& lines);

  FormulaLayout& layout;
  const TextStyle& style;
  const Rect area;
  const Font& font;
  std::vector<Piece> pieces;
};

// For the line breaks a fraction, a power or a gap counts as a digit: it stays with "3" and with ",".
void FormulaSetter::CutIntoPieces(const Formula& formula) {
  std::u32string flow;
  for (const FormulaPart& part : formula) flow += part.kind == FormulaPart::Kind::Text ? part.text : U"0";
  std::vector<LineBreak> breaks = FindLineBreaks(flow);

  size_t at = 0;
  Piece piece;
  auto step = [&] {  // over one character of the flow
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
      if (piece.formula.empty() || piece.formula.back().kind != part.kind) piece.formula.emplace_back();
      piece.formula.back().text += c;
      step();
    }
  }
}

FormulaSetter::Lines FormulaSetter::Fill(float size, float width) const {
  Lines result;
  result.lines.emplace_back();
  bool begins = true;
  for (const Piece& piece : pieces) {
    FormulaBox box = MakeFormulaBox(piece.formula, font, size);
    float inked = box.width - float(piece.spaces) * font.space * size;
    if (style.wrap && !begins && result.lines.back().box.width + inked > width + 0.05f) result.lines.emplace_back();
    Line& line = result.lines.back();
    line.inkedWidth = line.box.width + inked;
    line.box.Append(box);
    result.width = std::max(result.width, line.inkedWidth);
    begins = piece.endsLine;
    if (piece.endsLine) result.lines.emplace_back();
  }
  PlaceMiddles(result, size);
  return result;
}

// Lines with fractions move apart as far as they need.
void FormulaSetter::PlaceMiddles(Lines& lines, float size) const {
  float capital = font.capitalHeight * size / 2, half = capital + font.descent * size, below = 0;
  for (const Line& line : lines.lines) {
    float above = std::max(half, line.box.top - capital);
    float step = std::max(style.lineHeight * size, below + above + size * 0.1f);
    lines.middles.push_back(lines.middles.empty() ? above : lines.middles.back() + step);
    below = std::max(half, capital - line.box.bottom);
  }
  lines.height = lines.middles.back() + below;
}

void FormulaSetter::Set() {
  auto fits = [&](float size) {
    Lines lines = Fill(size, area.width);
    return lines.width <= area.width + 0.05f && lines.height <= area.height + 0.05f;
  };
  layout.size = ChooseSize(style, fits);
  Place(Fill(layout.size, area.width));
  if (!pieces.empty()) {
    layout.preferred = {Fill(style.size, std::numeric_limits<float>::infinity()).width,
                        Fill(style.size, area.width).height};
  }
}

void FormulaSetter::Place(const Lines& lines) {
  Vec2 share = FreeSpaceBefore(style.align);
  float top = area.Top() - (area.height - lines.height) * share.y;
  FormulaBox all;
  for (size_t i = 0; i < lines.lines.size(); i++) {
    const Line& line = lines.lines[i];
    float baseline = top - lines.middles[i] - font.capitalHeight * layout.size / 2;
    all.Add(line.box, {area.x + (area.width - line.inkedWidth) * share.x, baseline});
  }
  layout.glyphs = std::move(all.glyphs);
  layout.strokes = std::move(all.strokes);
  layout.gaps = std::move(all.gaps);
  layout.lineCount = int(lines.lines.size());
  layout.bounds = {area.x + (area.width - lines.width) * share.x, top - lines.height, lines.width, lines.height};
}

FormulaLayout::FormulaLayout(std::string_view text, const TextStyle& style, const Rect& area) {
  FormulaSetter(*this, text, style, area).Set();
}
