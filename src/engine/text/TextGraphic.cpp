#include "engine/text/TextGraphic.h"

#include <map>

COMPONENT(TextGraphic)

void ParseFieldValue(std::string_view text, FontChoice& value) {
  std::vector<std::string_view> words = SplitAtWhitespace(text);
  const bool hasSize = !words.empty() && words.back().find_first_not_of("0123456789.") == std::string_view::npos;
  if (hasSize) {
    ParseFieldValue(words.back(), value.size);
    words.pop_back();
  }
  if (words.empty()) throw ValueError("'" + std::string(text) + "' has no font: write, for example, \"title 56\"");

  value.role.clear();
  for (std::string_view word : words) {
    if (!value.role.empty()) value.role += " ";
    value.role += word;
  }
}

void ParseFieldValue(std::string_view text, TextAlign& value) {
  using enum TextAlign;
  static const std::map<std::string_view, TextAlign> alignments = {
      {"top left", TopLeft},
      {"top", Top},
      {"top right", TopRight},
      {"left", Left},
      {"centre", Centre},
      {"right", Right},
      {"bottom left", BottomLeft},
      {"bottom", Bottom},
      {"bottom right", BottomRight},
  };
  const auto found = alignments.find(text);
  if (found == alignments.end()) {
    throw ValueError("'" + std::string(text) + "' is not an alignment, such as \"top left\"");
  }
  value = found->second;
}

TextStyle TextGraphic::Style() const {
  return {.font = font.role,
          .size = font.size,
          .shrinkTo = shrinkTo,
          .bold = bold,
          .italic = italic,
          .letters = letters,
          .wrap = wrap,
          .align = align,
          .spread = spread,
          .across = across,
          .down = down,
          .lineHeight = lineHeight};
}

void TextGraphic::UpdateUsualScale(Painter& painter) {
  const float ownScale = std::sqrt(std::abs(object->LocalToCanvas().Determinant()));
  drawing.usualScale = ownScale > 0 ? painter.PixelsPerUnit() / ownScale : 0;
}

void TextGraphic::Paint(Painter& painter) {
  UpdateUsualScale(painter);
  drawing.Draw(painter, Placed(), color);
}

void TextGraphic::PaintOutline(Painter& painter, const Color& ringColor, float width) {
  UpdateUsualScale(painter);
  drawing.DrawOutline(painter, Placed(), color, ringColor, width);
}

// Adds a margin, because accents and slanted letters extend beyond their lines.
Rect TextGraphic::DrawnBounds() {
  const Rect bounds = TextBounds();
  const float margin = EffectiveFontSize() / 2;
  return {bounds.x - margin, bounds.y - margin, bounds.width + 2 * margin, bounds.height + 2 * margin};
}
