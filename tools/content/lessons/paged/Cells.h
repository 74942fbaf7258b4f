// Texts, pictures and fractions as they stand on a paged lesson's page: alone, or in boxes.
#pragma once

#include "PagedPage.h"

namespace lessons::paged {

// With <b> for bold, and "1/2" for a fraction inside a sentence.
std::string Shown(const std::string& written);
Vec2 SizeOfText(const std::string& shown, float fontSize, float room = 100000);
// What is read for a text of this line, with the line's sound after it.
std::string SpokenLine(const WordLine& line, const std::string& text);
std::string SoundsOf(const WordLine& line);

struct Voice {
  std::string spoken = silent, tag;
};
ACDText TextIn(const Slot& slot, const std::string& shown, int fontSize, const Voice& voice);
ACDBox BoxIn(const Slot& slot, const std::string& color, const std::string& tag = "");

// What a box holds: a text, a fraction, or a picture with or without a text below it.
class Cell {
 public:
  Cell(const std::string& written, int fontSize) : written(written), fontSize(fontSize) {}

  Vec2 Size(float room = 100000) const;  // wider than the room only for a word that cannot be broken
  std::string Spoken() const;
  PagedPage::Settable AddTo(PagedPage& page, const Slot& slot, const Voice& voice) const;  // in its middle

 private:
  std::string written;
  int fontSize;

  float PictureSide() const { return std::round(fontSize * 2.5f); }
};

inline constexpr float cellPadding = 28;
std::vector<Cell> CellsOf(const std::vector<std::string>& written, int fontSize);
// Of equal boxes that hold any of the cells, no wider than `widest`.
Vec2 BoxSize(PagedPage& page, const std::vector<Cell>& cells, float widest);
std::vector<Slot> TakeRow(PagedPage& page, size_t count, Vec2 box, float gap, float gapAbove = 32);
// Side by side; where that is too narrow, two by two or under each other.
std::vector<Slot> TakeBoxes(PagedPage& page, const std::vector<Cell>& cells, float gap);

// A line of its own: a sentence, a fraction, or a picture with its sentence beside it.
PagedPage::Settable AddSentence(PagedPage& page, const std::string& written, const std::string& spoken);

}  // namespace lessons::paged
