// A text whose letters have been shaped, so that it can be measured and broken into lines. All widths are stored as
// fractions of the text size, so trying another size doesn't require shaping again.
//
//   MeasuredText text("Tap the <b>cat</b>", style);
//   text.Wrap(/*size=*/48, /*width=*/300).lines;
#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "engine/text/LineBreaks.h"
#include "engine/text/Shaping.h"
#include "engine/text/TextLayout.h"
#include "engine/text/TextMarks.h"

class MeasuredText {
 public:
  // A line that hasn't been placed yet.
  struct Line {
    int first, end;
    float width;  // without the trailing spaces where the line was broken
  };
  struct Wrapped {
    std::vector<Line> lines;
    bool cutsWords = false;
    float width = 0;
  };
  // The largest measurements of all letters in a line.
  struct Extent {
    float capital = 0, descent = 0, height = 0;
    float Full() const { return capital + 2 * descent; }  // the capitals are in the middle
    // Returns the distance between the middles of this line and the next one.
    float DistanceTo(const Extent& next) const { return (height + next.height) / 2; }
  };

  MeasuredText(std::string_view text, const TextStyle& style);  // keeps a reference to the style

  int Count() const { return int(marked.characters.size()); }
  std::u32string_view Characters() const { return marked.characters; }
  bool IsSpace(int i) const;
  bool IsJoined(int i) const { return shaped[i].joined; }  // belongs to the character before it
  bool EndsParagraph(int end) const { return end == Count() || breaks[end - 1] == LineBreak::Forced; }
  int EndWithoutSpaces(int first, int end) const;

  bool HasMarks() const { return marked.styles.size() > 1; }
  const MarkedStyle& MarkOf(int i) const { return marked.styles[marked.styleOf[i]]; }
  int EndOfMark(int first, int end) const;  // returns the end of the characters with the same marks
  const Font& FontOf(int i) const { return *LookOf(i).font; }
  const std::vector<ShapedGlyph>& Glyphs() const { return glyphs; }

  // `size` is the size of the text. Marks and small capitals can make letters larger or smaller.
  float SizeByMarks(int i, float size) const { return LookOf(i).fixedSize.value_or(size); }
  float LetterSize(int i, float size) const { return SizeByMarks(i, size) * PartOfSize(i); }
  float WidthOf(int i, float size) const { return shaped[i].width * LetterSize(i, size); }
  Extent ExtentOf(const Line& line, float size) const;
  float HeightOf(const std::vector<Line>& lines, float size) const;

  // Breaks the text into lines at this text size. Cuts words that are too long for a line of their own.
  Wrapped Wrap(float size, float width) const;

 private:
  struct Look {  // shared by all characters with the same marks
    const Font* font;
    std::optional<float> fixedSize;  // replaces the text size
  };
  struct OpenLine {  // a line that is still being filled
    int first = 0;
    float width = 0;
    float inkedWidth = 0;  // without trailing spaces
    int wordsEnd = 0;      // the line will end here if the current word doesn't fit
    float wordsWidth = 0;  // its width in that case
  };

  const Look& LookOf(int i) const { return looks[marked.styleOf[i]]; }
  float PartOfSize(int i) const { return style.letters.Size() * (letterSizes.empty() ? 1 : letterSizes[i]); }
  void ReadLooks();
  void Shape();
  int EndOfWord(int first) const;

  const TextStyle& style;
  MarkedText marked;
  std::vector<float> letterSizes;  // see ApplyCaseAndGetSizes
  std::vector<Look> looks;         // one for each of marked.styles
  std::vector<ShapedCharacter> shaped;
  std::vector<ShapedGlyph> glyphs;
  std::vector<LineBreak> breaks;
};
