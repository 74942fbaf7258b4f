// A group of elements in a frame. Their positions are relative to the frame's centre.
#pragma once

#include "concepts/scrolling/ConceptData.h"
#include "concepts/scrolling/PageMetrics.h"

namespace lessons::scrolling {

struct Block {
  std::vector<CDElement> elements;  // the line's main element comes last

  CDElement& Main() { return elements.back(); }
  int Width() const;
  int Height() const;
};

// Returns an element with the scale and colour that make it visible.
CDElement NewElement(const std::string& type, int width, int height);

Block Stacked(Block upper, Block lower, int gap);
Block SideBySide(Block left, Block right, int gap);

struct TextLook {
  int width = PageMetrics::pageWidth;  // maximum
  std::string textType = "M: 40px";
  int fontStyle = 0;   // bits of CDElement::Style
  std::string spoken;  // if it's empty, there's no speaker button
};

// Returns an element that is as large as its text needs: an "equationInline" if there's a fraction, or else a "text".
CDElement TextElement(const std::string& written, const TextLook& look);
bool IsBareSum(const std::string& written);  // numbers and signs, without a word
// Returns a sentence whose blank is a box of this width.
CDElement SentenceWithBox(const std::string& type, const std::string& written, int boxWidth, const TextLook& look);
// Returns a block of text. If the text begins with a picture's name, such as #cat, the picture goes on the left, or
// above the text if the picture is a wide strip or there's little room.
Block TextBlock(const std::string& written, TextLook look);

// Returns the contents of options, tiles or cells: text, a picture, or a picture above text. All of them get the
// same font size, which is the largest that fits. Throws if even the smallest one is too large.
std::vector<Block> TileBlocks(const std::vector<std::string>& written, int width, int height, bool withSpeaker = false);

}  // namespace lessons::scrolling
