#include "engine/text/formulas/FormulaBox.h"

#include <algorithm>

#include "engine/text/Shaping.h"

namespace {

using FormulaKind = FormulaPart::Kind;

// Fractions of the text size, except for `minFractionSize`, which is a text size.
constexpr float fractionSize = 0.75f, powerSize = 0.62f;
constexpr float fractionSpace = 0.13f;  // between the line and the digits
constexpr float fractionMargin = 0.06f, fractionOverhang = 0.08f;
constexpr float minFractionSize = 30;

void AddFormulaLine(FormulaBox& box, float left, float right, float bottom, float thickness) {
  box.strokes.push_back({{left, bottom, right - left, thickness}, 0, {}});
  box.top = std::max(box.top, bottom + thickness);
  box.bottom = std::min(box.bottom, bottom);
}

void AddFormulaWord(FormulaBox& box, const ShapedWord& word, float size) {
  std::vector<float> places;
  for (const ShapedCharacter& character : word.characters) {
    places.push_back(box.width);
    box.width += character.width * size;
  }
  for (const ShapedGlyph& glyph : word.glyphs) {
    Vec2 pen = {places[glyph.character] + glyph.x * size, glyph.y * size};
    const Rect ink = glyph.font->GlyphBounds(glyph.glyph);
    box.glyphs.push_back({glyph.font, glyph.glyph, 0, pen, size, {}});
    box.top = std::max(box.top, pen.y + ink.Top() * size);
    box.bottom = std::min(box.bottom, pen.y + ink.Bottom() * size);
  }
}

FormulaBox MakeFormulaText(std::u32string_view text, const Font& font, float size) {
  FormulaBox box;
  while (!text.empty()) {
    if (float spaces = BlankWidthInSpaces(text[0]); spaces >= 0) {
      box.width += spaces * font.space * size;
      text.remove_prefix(1);
      continue;
    }
    auto end = std::ranges::find_if(text, [](char32_t c) { return BlankWidthInSpaces(c) >= 0; });
    size_t length = size_t(end - text.begin());
    AddFormulaWord(box, ShapeWord(font, text.substr(0, length)), size);
    text.remove_prefix(length);
  }
  return box;
}

FormulaBox MakeFraction(const FormulaPart& part, const Font& font, float size) {
  float small = std::min(size, std::max(size * fractionSize, minFractionSize));
  FormulaBox above = MakeFormulaBox(part.inner, font, small), below = MakeFormulaBox(part.below, font, small);
  float thickness = font.minusThickness * size * 0.85f, space = fractionSpace * size;
  float overhang = fractionOverhang * size;
  float line = font.capitalHeight * size / 2;  // at the height of a minus sign
  float lineWidth = std::max(above.width, below.width) + 2 * overhang, margin = fractionMargin * size;

  FormulaBox box;
  box.width = lineWidth + 2 * margin;
  AddFormulaLine(box, margin, margin + lineWidth, line - thickness / 2, thickness);
  box.Add(above, {(box.width - above.width) / 2, line + thickness / 2 + space - above.bottom});
  box.Add(below, {(box.width - below.width) / 2, line - thickness / 2 - space - below.top});
  return box;
}

FormulaBox MakePower(const FormulaPart& part, const Font& font, float size) {
  FormulaBox power = MakeFormulaBox(part.inner, font, size * powerSize), box;
  box.width = power.width + size * 0.04f;
  box.Add(power, {size * 0.04f, font.capitalHeight * size * 0.62f});
  return box;
}

// Makes the root sign as high as its contents, with a line that extends it to the right.
FormulaBox MakeRoot(const FormulaPart& part, const Font& font, float size) {
  FormulaBox inner = MakeFormulaBox(part.inner, font, size);
  float bottom = std::min(inner.bottom, 0.f) - size * 0.04f;
  float top = std::max(inner.top, font.capitalHeight * size) + size * 0.2f;

  const ShapedWord& sign = ShapeWord(font, U"√");
  if (sign.glyphs.empty()) return inner;
  const ShapedGlyph& glyph = sign.glyphs[0];
  const Rect ink = glyph.font->GlyphBounds(glyph.glyph);
  if (ink.height <= 0) return inner;
  float signSize = (top - bottom) / ink.height;
  float thickness = font.minusThickness * size * 0.7f;
  float signRight = ink.width * signSize;

  FormulaBox box;
  Vec2 pen = {-ink.Left() * signSize, bottom - ink.Bottom() * signSize};
  box.glyphs.push_back({glyph.font, glyph.glyph, 0, pen, signSize, {}});
  box.top = top;
  box.bottom = bottom;
  box.width = signRight + inner.width + size * 0.08f;
  AddFormulaLine(box, signRight - thickness / 2, box.width, top - thickness, thickness);
  box.Add(inner, {signRight + size * 0.02f, 0});
  return box;
}

FormulaBox MakeGap(const FormulaPart& part, const Font& font, float size) {
  float middle = font.capitalHeight * size / 2;
  float height = part.gap.y > 0 ? part.gap.y : (font.capitalHeight + 2 * font.descent) * size;
  FormulaBox box;
  box.width = part.gap.x;
  box.top = middle + height / 2;
  box.bottom = middle - height / 2;
  box.gaps.push_back({0, box.bottom, box.width, height});
  return box;
}

}  // namespace

void FormulaBox::Add(const FormulaBox& box, Vec2 at) {
  for (TextGlyph glyph : box.glyphs) {
    glyph.position += at;
    glyphs.push_back(glyph);
  }
  for (TextStroke stroke : box.strokes) {
    stroke.box = {stroke.box.x + at.x, stroke.box.y + at.y, stroke.box.width, stroke.box.height};
    strokes.push_back(stroke);
  }
  for (const Rect& gap : box.gaps) gaps.push_back({gap.x + at.x, gap.y + at.y, gap.width, gap.height});
  top = std::max(top, box.top + at.y);
  bottom = std::min(bottom, box.bottom + at.y);
}

FormulaBox MakeFormulaBox(std::span<const FormulaPart> formula, const Font& font, float size) {
  FormulaBox row;
  for (const FormulaPart& part : formula) {
    switch (part.kind) {
      case FormulaKind::Text: row.Append(MakeFormulaText(part.text, font, size * part.letterSize)); break;
      case FormulaKind::Fraction: row.Append(MakeFraction(part, font, size)); break;
      case FormulaKind::Power: row.Append(MakePower(part, font, size)); break;
      case FormulaKind::Root: row.Append(MakeRoot(part, font, size)); break;
      case FormulaKind::Gap: row.Append(MakeGap(part, font, size)); break;
    }
  }
  return row;
}
