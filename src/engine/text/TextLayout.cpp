#include "engine/text/TextLayout.h"

#include <algorithm>
#include <cmath>

int TextLayout::NearestLineIndex(float y) const {
  auto distance = [&](const TextLine& line) { return std::abs(y - (line.top + line.bottom) / 2); };
  return int(std::ranges::min_element(lines, {}, distance) - lines.begin());
}

void TextLayout::Move(Vec2 offset) {
  auto move = [offset](Rect& box) { box = {box.x + offset.x, box.y + offset.y, box.width, box.height}; };
  for (TextCharacter& character : characters) move(character.box);
  for (TextGlyph& glyph : glyphs) glyph.position += offset;
  for (TextStroke& stroke : strokes) move(stroke.box);
  for (TextLine& line : lines) {
    for (float* x : {&line.left, &line.right}) *x += offset.x;
    for (float* y : {&line.baseline, &line.bottom, &line.top}) *y += offset.y;
  }
  move(bounds);
}

int TextLayout::NearestCaretIndex(Vec2 point) const {
  if (characters.empty()) return 0;
  const TextLine& line = lines[NearestLineIndex(point.y)];
  int nearest = line.first;
  float distance = std::abs(line.left - point.x);
  auto consider = [&](int place, float x) {
    if (!CanPlaceCaret(place) || std::abs(x - point.x) >= distance) return;
    nearest = place;
    distance = std::abs(x - point.x);
  };
  for (int i = line.first; i < line.end; i++) consider(i, characters[i].box.x);
  // After a line feed, or after a space where the line was broken, the caret is on the next line.
  bool stays = line.end > line.first && characters[line.end - 1].box.Right() <= line.right + 0.01f;
  if (stays && (characters[line.end - 1].box.width > 0 || &line == &lines.back())) consider(line.end, line.right);
  return nearest;
}

bool TextLayout::CanPlaceCaret(int index) const {
  if (index < 0 || index > int(characters.size())) return false;
  return index == int(characters.size()) || !characters[index].joined;
}

Caret TextLayout::CaretAt(int index) const {
  if (lines.empty()) return {};
  if (index < int(characters.size())) {
    const TextCharacter& character = characters[std::max(index, 0)];
    const TextLine& line = lines[character.line];
    return {character.box.x, line.bottom, line.top};
  }
  const TextLine& line = lines.back();
  float x = line.first == line.end ? line.left : characters.back().box.Right();
  return {x, line.bottom, line.top};
}
