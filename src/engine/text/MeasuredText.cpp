#include "engine/text/MeasuredText.h"

#include <algorithm>

#include "engine/text/TextFitting.h"

MeasuredText::MeasuredText(std::string_view text, const TextStyle& style)
    : style(style), marked(ParseMarks(text, style.marks)) {
  letterSizes = ApplyCaseAndGetSizes(marked.characters, style.letters.letterCase);
  ReadLooks();
  Shape();
  breaks = FindLineBreaks(marked.characters);
}

void MeasuredText::ReadLooks() {
  for (const MarkedStyle& mark : marked.styles) {
    const Font& font = Fonts::Get(style.font, style.bold || mark.bold, style.italic || mark.italic);
    looks.push_back({&font, mark.size});
  }
}

// Finds the width and the glyphs of each character.
void MeasuredText::Shape() {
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
int MeasuredText::EndOfWord(int first) const {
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

bool MeasuredText::IsSpace(int i) const {
  const char32_t c = marked.characters[i];
  return c <= ' ' || c == 0x200B || c == 0x3000;
}

int MeasuredText::EndWithoutSpaces(int first, int end) const {
  while (end > first && IsSpace(end - 1)) end--;
  return end;
}

int MeasuredText::EndOfMark(int first, int end) const {
  int markEnd = first;
  while (markEnd < end && marked.styleOf[markEnd] == marked.styleOf[first]) markEnd++;
  return markEnd;
}

MeasuredText::Extent MeasuredText::ExtentOf(const Line& line, float size) const {
  Extent extent;
  auto include = [&](const Look& look) {
    const float lookSize = look.fixedSize.value_or(size);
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
float MeasuredText::HeightOf(const std::vector<Line>& lines, float size) const {
  Extent last = ExtentOf(lines.front(), size);
  float height = last.Full() / 2;
  for (size_t i = 1; i < lines.size(); i++) {
    const Extent next = ExtentOf(lines[i], size);
    height += last.DistanceTo(next);
    last = next;
  }
  return height + last.Full() / 2;
}

MeasuredText::Wrapped MeasuredText::Wrap(float size, float width) const {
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

  // Spaces at the end of a paragraph count, but don't make a wrapped line wider than the area.
  auto endParagraph = [&](int end) {
    endLine(end, style.wrap ? std::max(line.inkedWidth, std::min(line.width, width)) : line.width);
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
      endParagraph(i + 1);
    } else if (breaks[i] == LineBreak::Allowed) {
      line.wordsEnd = i + 1;
      line.wordsWidth = line.inkedWidth;
    }
  }
  endParagraph(Count());
  return result;
}
