// Adds text, pictures and fractions to a page of a paged lesson, on their own or in boxes.
#pragma once

#include "PagedPage.h"

namespace lessons::paged {

// Returns the text with <b> for bold, and with fractions written as "1/2".
std::string Shown(const std::string& written);
// Text that wraps is as wide as `room`. Otherwise, the width includes `spareTextWidth`.
Vec2 SizeOfText(const std::string& shown, float fontSize, float room = 100000);
inline constexpr float spareTextWidth = 2;
// Returns what the voice reads, which is the indented text after "say:" or else `text`, followed by <audio> tags for
// the line's sound files.
std::string SpokenLine(const WordLine& line, const std::string& text);
std::string SoundsOf(const WordLine& line);

struct Voice {
  std::string spoken = silent, tag;
};
ACDText TextIn(const Slot& slot, const std::string& shown, int fontSize, const Voice& voice);
ACDBox BoxIn(const Slot& slot, const std::string& color, const std::string& tag = "");
ACDBox WhiteBoxIn(const Slot& slot, const std::string& borderColor, const std::string& tag = "");

// The content of a box: text, a fraction, or a picture with or without text below it.
class Cell {
 public:
  Cell(const std::string& written, int fontSize) : written(written), fontSize(fontSize) {}

  Vec2 Size(float room = 100000) const;  // only wider than `room` if it has a word that is
  std::string Spoken() const;
  // Adds the content to the middle of the slot. Returns what "set" changes: the picture, if there is one.
  PagedPage::Settable AddTo(PagedPage& page, const Slot& slot, const Voice& voice) const;

 private:
  std::string written;
  int fontSize;

  float PictureSide() const { return std::round(fontSize * 2.5f); }
};

inline constexpr float cellPadding = 28;
std::vector<Cell> CellsOf(const std::vector<std::string>& written, int fontSize);
// Returns the size for equal boxes that are big enough for each of the cells, but no wider than `widest`. If a cell
// doesn't fit, marks the page as too wide.
Vec2 FitBoxes(PagedPage& page, const std::vector<Cell>& cells, float widest);
std::vector<Slot> TakeRow(PagedPage& page, size_t count, Vec2 box, float gap, float gapAbove = usualGapAbove);
// Places the boxes side by side. If they're too wide for that, places them in two columns, or in one.
std::vector<Slot> TakeBoxes(PagedPage& page, const std::vector<Cell>& cells, float gap);

// Adds a line of its own: a sentence, a fraction, or a picture with its sentence next to it. Returns what "set"
// changes: the picture, if there is one.
PagedPage::Settable AddSentence(PagedPage& page, const std::string& written, const std::string& spoken);

}  // namespace lessons::paged
