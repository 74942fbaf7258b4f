// Elements that stand together in a frame, placed around its middle.
#pragma once

#include "concepts/scrolling/ConceptData.h"
#include "concepts/scrolling/PageMeasures.h"

namespace lessons::scrolling {

struct Block {
  std::vector<CDElement> elements;  // the line's own comes last

  CDElement& Main() { return elements.back(); }
  int Width() const;
  int Height() const;
};

// With all that an element needs to be seen.
CDElement NewElement(const std::string& type, int width, int height);

Block Stacked(Block upper, Block lower, int gap);
Block SideBySide(Block left, Block right, int gap);

struct TextLook {
  int width = PageMeasures::pageWidth;  // at most
  std::string textType = "M: 40px";
  int fontStyle = 0;   // bits of CDElement::Style
  std::string spoken;  // without it there is no speaker
};

// A "text", or an "equationInline" for one with a fraction, as large as its words need.
CDElement TextElement(const std::string& written, const TextLook& look);
bool IsBareSum(const std::string& written);  // numbers and signs, without a word
// A sentence whose blank is a box of this width.
CDElement SentenceWithBox(const std::string& type, const std::string& written, int boxWidth, const TextLook& look);
// A text with its picture, if it names one, at the left; a wide and low picture stands above it.
Block TextBlock(const std::string& written, TextLook look);

// What options, tiles or cells show: a text, a picture, or one above the other. All get the largest letters that fit
// each of them. Throws when even small ones do not.
std::vector<Block> TileBlocks(const std::vector<std::string>& written, int width, int height, bool withSpeaker = false);

}  // namespace lessons::scrolling
