#include "engine/text/TextLayout.h"

#include <algorithm>
#include <cmath>

#include "engine/text/TextFitting.h"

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

// Returns true if the caret after the line's last character belongs to the next line: after a line feed, or after a
// space where the line was broken.
bool TextLayout::IsEndOnNextLine(const TextLine& line) const {
  const bool isLastLine = &line == &lines.back();
  if (isLastLine) return false;

  const Rect& lastBox = characters[line.end - 1].box;
  const bool isLineFeed = lastBox.width <= 0;
  const bool isSpaceAfterLine = lastBox.Right() > line.right + textTolerance;
  return isLineFeed || isSpaceAfterLine;
}

int TextLayout::NearestCaretIndex(Vec2 point) const {
  if (characters.empty()) return 0;
  const TextLine& line = lines[NearestLineIndex(point.y)];
  int nearest = line.first;
  float shortestDistance = std::abs(line.left - point.x);
  auto consider = [&](int index, float x) {
    const float distance = std::abs(x - point.x);
    if (!CanPlaceCaret(index) || distance >= shortestDistance) return;
    nearest = index;
    shortestDistance = distance;
  };
  for (int i = line.first; i < line.end; i++) consider(i, characters[i].box.x);

  const bool isEmpty = line.end == line.first;
  if (!isEmpty && !IsEndOnNextLine(line)) consider(line.end, characters[line.end - 1].box.Right());
  return nearest;
}

bool TextLayout::CanPlaceCaret(int index) const {
  const int count = int(characters.size());
  if (index < 0 || index > count) return false;
  return index == count || !characters[index].joined;
}

Caret TextLayout::CaretAt(int index) const {
  if (lines.empty()) return {};
  if (index < int(characters.size())) {
    const TextCharacter& character = characters[std::max(index, 0)];
    const TextLine& line = lines[character.line];
    return {character.box.x, line.bottom, line.top};
  }
  const TextLine& lastLine = lines.back();
  const bool isLineEmpty = lastLine.first == lastLine.end;
  const float x = isLineEmpty ? lastLine.left : characters.back().box.Right();
  return {x, lastLine.bottom, lastLine.top};
}
