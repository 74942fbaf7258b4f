#include "engine/text/formulas/FormulaBox.h"

#include <algorithm>
#include <utility>

#include "engine/text/Shaping.h"

namespace {

using FormulaKind = FormulaPart::Kind;

// Fractions of the text size, except for `minFractionSize`, which is a text size.
constexpr float fractionSize = 0.75f, powerSize = 0.62f;
constexpr float fractionSpace = 0.13f;  // between the line and the digits
constexpr float fractionMargin = 0.06f, fractionOverhang = 0.08f;
constexpr float powerMargin = 0.04f;
constexpr float rootSpaceBelow = 0.04f, rootSpaceAbove = 0.2f;
constexpr float rootSpaceLeft = 0.02f, rootOverhang = 0.08f;
constexpr float minFractionSize = 30;  // digits aren't shrunk below this

constexpr float powerHeight = 0.62f;  // as a fraction of the height of capitals
// Fractions of the thickness of a minus sign.
constexpr float fractionLineThickness = 0.85f, rootLineThickness = 0.7f;

void AddFormulaLine(FormulaBox& box, float left, float right, float bottom, float thickness) {
  box.strokes.push_back({.box = {left, bottom, right - left, thickness}});
  box.top = std::max(box.top, bottom + thickness);
  box.bottom = std::min(box.bottom, bottom);
}

void AddFormulaWord(FormulaBox& box, const ShapedWord& word, float size) {
  std::vector<float> characterLefts;
  for (const ShapedCharacter& character : word.characters) {
    characterLefts.push_back(box.width);
    box.width += character.width * size;
  }
  for (const ShapedGlyph& glyph : word.glyphs) {
    const Vec2 pen = {characterLefts[glyph.character] + glyph.x * size, glyph.y * size};
    const Rect ink = glyph.font->GlyphBounds(glyph.glyph);
    box.glyphs.push_back({.font = glyph.font, .glyph = glyph.glyph, .position = pen, .size = size});
    box.top = std::max(box.top, pen.y + ink.Top() * size);
    box.bottom = std::min(box.bottom, pen.y + ink.Bottom() * size);
  }
}

FormulaBox MakeFormulaText(std::u32string_view text, const Font& font, float size) {
  auto isBlank = [](char32_t c) { return BlankWidthInSpaces(c).has_value(); };
  FormulaBox box;
  while (!text.empty()) {
    const std::optional<float> widthInSpaces = BlankWidthInSpaces(text[0]);
    if (widthInSpaces) {
      box.width += *widthInSpaces * font.space * size;
      text.remove_prefix(1);
      continue;
    }
    const size_t wordLength = size_t(std::ranges::find_if(text, isBlank) - text.begin());
    AddFormulaWord(box, ShapeWord(font, text.substr(0, wordLength)), size);
    text.remove_prefix(wordLength);
  }
  return box;
}

FormulaBox MakeFraction(const FormulaPart& part, const Font& font, float size) {
  const float digitSize = std::min(size, std::max(size * fractionSize, minFractionSize));
  const FormulaBox above = MakeFormulaBox(part.inner, font, digitSize);
  const FormulaBox below = MakeFormulaBox(part.below, font, digitSize);
  const float thickness = font.minusThickness * size * fractionLineThickness;
  const float space = fractionSpace * size;
  const float margin = fractionMargin * size;
  const float overhang = fractionOverhang * size;
  const float lineWidth = std::max(above.width, below.width) + 2 * overhang;
  const float middle = font.capitalHeight * size / 2;  // the line is at the height of a minus sign
  const float lineTop = middle + thickness / 2;
  const float lineBottom = middle - thickness / 2;

  FormulaBox box;
  box.width = lineWidth + 2 * margin;
  AddFormulaLine(box, margin, margin + lineWidth, lineBottom, thickness);
  box.Add(above, {(box.width - above.width) / 2, lineTop + space - above.bottom});
  box.Add(below, {(box.width - below.width) / 2, lineBottom - space - below.top});
  return box;
}

FormulaBox MakePower(const FormulaPart& part, const Font& font, float size) {
  const FormulaBox power = MakeFormulaBox(part.inner, font, size * powerSize);
  const float margin = size * powerMargin;
  FormulaBox box;
  box.width = power.width + margin;
  box.Add(power, {margin, font.capitalHeight * size * powerHeight});
  return box;
}

// Returns a root sign that is as large as it needs to be to reach from `bottom` to `top`.
FormulaBox MakeRootSign(const ShapedGlyph& glyph, float bottom, float top) {
  const Rect ink = glyph.font->GlyphBounds(glyph.glyph);
  const float signSize = (top - bottom) / ink.height;
  const Vec2 pen = {-ink.Left() * signSize, bottom - ink.Bottom() * signSize};
  FormulaBox box;
  box.glyphs.push_back({.font = glyph.font, .glyph = glyph.glyph, .position = pen, .size = signSize});
  box.top = top;
  box.bottom = bottom;
  box.width = ink.width * signSize;
  return box;
}

// Makes the root sign as high as its contents, with a line that extends it to the right.
FormulaBox MakeRoot(const FormulaPart& part, const Font& font, float size) {
  const FormulaBox inner = MakeFormulaBox(part.inner, font, size);
  const ShapedWord& sign = ShapeWord(font, U"√");
  if (sign.glyphs.empty()) return inner;
  const ShapedGlyph& glyph = sign.glyphs[0];
  const bool isVisible = glyph.font->GlyphBounds(glyph.glyph).height > 0;
  if (!isVisible) return inner;

  const float bottom = std::min(inner.bottom, 0.f) - size * rootSpaceBelow;
  const float top = std::max(inner.top, font.capitalHeight * size) + size * rootSpaceAbove;
  FormulaBox box = MakeRootSign(glyph, bottom, top);
  const float signRight = box.width;
  const float thickness = font.minusThickness * size * rootLineThickness;
  box.width = signRight + inner.width + size * rootOverhang;
  AddFormulaLine(box, signRight - thickness / 2, box.width, top - thickness, thickness);
  box.Add(inner, {signRight + size * rootSpaceLeft, 0});
  return box;
}

FormulaBox MakeGap(const FormulaPart& part, const Font& font, float size) {
  const float middle = font.capitalHeight * size / 2;
  const float lineHeight = (font.capitalHeight + 2 * font.descent) * size;
  const float height = part.gap.y > 0 ? part.gap.y : lineHeight;
  FormulaBox box;
  box.width = part.gap.x;
  box.top = middle + height / 2;
  box.bottom = middle - height / 2;
  box.gaps.push_back({0, box.bottom, box.width, height});
  return box;
}

}  // namespace

void FormulaBox::Add(FormulaBox box, Vec2 offset) {
  box.Move(offset);
  glyphs.insert(glyphs.end(), box.glyphs.begin(), box.glyphs.end());
  strokes.insert(strokes.end(), box.strokes.begin(), box.strokes.end());
  gaps.insert(gaps.end(), box.gaps.begin(), box.gaps.end());
  top = std::max(top, box.top);
  bottom = std::min(bottom, box.bottom);
}

void FormulaBox::Append(FormulaBox box) {
  const float left = width;
  width += box.width;
  Add(std::move(box), {left, 0});
}

void FormulaBox::Move(Vec2 offset) {
  for (TextGlyph& glyph : glyphs) glyph.position += offset;
  for (TextStroke& stroke : strokes) {
    stroke.box.x += offset.x;
    stroke.box.y += offset.y;
  }
  for (Rect& gap : gaps) {
    gap.x += offset.x;
    gap.y += offset.y;
  }
  top += offset.y;
  bottom += offset.y;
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
