// The document of a paged lesson: pages of elements with fixed positions, and the events that their tags trigger. The
// content builder writes it with these records, so they only depend on the engine.
//
// (0, 0) is the centre of the page, and y points up. x and y are an element's top left corner, or the start of a line.
// Elements with a greater z are drawn on top, and read aloud later, but pictures keep their order among themselves.
// Colours are keys of BrandColor::explanationColors. Number lines and jigsaws only have some of these colours. A tag
// field can contain several tags, separated by "|".
#pragma once

#include <cmath>
#include <numbers>
#include <string>
#include <vector>

#include "engine/values/Members.h"

namespace CEStructures {

inline constexpr char defaultFont[] = "Nunito-Regular";

struct ACDImage {
  float rotation = 0, x = 0, y = 0;
  int width = 200, z = -1;  // the height depends on the picture
  std::string color = "white", eventTag, spokenText, sprite;
  RECORD(rotation, x, y, width, z, color, eventTag, spokenText, sprite)
};

struct ACDText {
  bool fixedWidth = false, leftAlign = false;
  float lineSpacing = 1, rotation = 0, x = 0, y = 0;
  int fontSize = 28;
  int width = 100;  // half the width of the box
  int z = -1;
  std::string color = "black", eventTag, font = defaultFont;
  std::string spokenText;  // if empty, `text` is read; if it's only spaces, nothing is
  std::string text;
  RECORD(fixedWidth, leftAlign, lineSpacing, rotation, x, y, fontSize, width, z, color, eventTag, font, spokenText,
         text)
};

struct ACDFraction {
  float lineSpacing = 1, rotation = 0, x = 0, y = 0;
  int fontSize = 28, z = -1;
  std::string color = "black", denominator, eventTag, font = defaultFont, integer, numerator, spokenText;
  RECORD(lineSpacing, rotation, x, y, fontSize, z, color, denominator, eventTag, font, integer, numerator, spokenText)
};

struct ACDBox {
  float rotation = 0, x = 0, y = 0;
  int borderThickness = 0, height = 200, width = 200, z = -1;
  std::string borderColor, color, eventTag;
  RECORD(rotation, x, y, borderThickness, height, width, z, borderColor, color, eventTag)
};

// A box with a socket. The child links boxes that have the same rightEventTag.
struct ACDLinking : ACDBox {
  std::string rightEventTag, wrongEventTag;
  RECORD(rotation, x, y, borderThickness, height, width, z, borderColor, color, eventTag, rightEventTag, wrongEventTag)
};

struct ACDBracket {
  float rotation = 0, x = 0, y = 0;
  int height = 200, thickness = 0, width = 200;
  std::string color, eventTag;
  RECORD(rotation, x, y, height, thickness, width, color, eventTag)
};

struct ACDLine {
  bool dotted = false, endArrow = false, startArrow = false;
  float curveHeight = 0;   // height of the two bend points; below 1, the line is straight
  float curveIncline = 0;  // distance between them: 0 puts both in the middle, 50 at a quarter and three quarters
  float rotation = 0, x2 = 0, x = 0, y2 = 0, y = 0;
  int thickness = 0;
  std::string color, eventTag;
  RECORD(dotted, endArrow, startArrow, curveHeight, curveIncline, rotation, x2, x, y2, y, thickness, color, eventTag)
};

struct ACDNumberline {
  float rotation = 0, x = 0, y = 0;
  int max = 10, min = 1, tileWidth = 104, z = -1;
  std::string correctColor, eventTag, preselectColor;
  std::string correctNumbers, preselectedNumbers;  // "4, 8"
  std::string overrideNumbers;                     // replaces the range; the tiles, then the column count: "1,,1 1/2|3"
  std::string rightEventTag, wrongEventTag;
  RECORD(rotation, x, y, max, min, tileWidth, z, correctColor, eventTag, preselectColor, correctNumbers,
         preselectedNumbers, overrideNumbers, rightEventTag, wrongEventTag)
};

struct ACDPickerWheel {
  float x = 0, y = 0;
  int fontSize = 28, z = -1;
  std::string color = "purple", eventTag, font = defaultFont;
  std::string rightEventTag, rightOptions, wrongEventTag, wrongOptions;  // options are separated by "|"
  RECORD(x, y, fontSize, z, color, eventTag, font, rightEventTag, rightOptions, wrongEventTag, wrongOptions)
};

struct PiecePosition {
  float x = 0, y = 0;
  RECORD(x, y)
};

// A unit quaternion.
struct PieceRotation {
  float x = 0, y = 0, z = 0, w = 1;
  float Degrees() const { return 2 * std::atan2(z, w) * 180 / std::numbers::pi_v<float>; }
  RECORD(x, y, z, w)
};

struct ACDJigsaw {
  std::vector<PieceRotation> jigsawRotations, wrongJigsawRotations;
  std::vector<PiecePosition> jigsawPositions, wrongJigsawPositions;  // relative to the row
  float rotation = 0, x = 0, y = 0;
  int pattern = 1, z = -1;
  std::string eventTag;
  std::string jigsaws;  // in the right order, separated by "|"
  std::string rightEventTag, wrongEventTag;
  std::string wrongJigsaws;  // can include how to draw the piece: "dog{start, 2}"
  std::string color;
  RECORD(jigsawRotations, wrongJigsawRotations, jigsawPositions, wrongJigsawPositions, rotation, x, y, pattern, z,
         eventTag, jigsaws, rightEventTag, wrongEventTag, wrongJigsaws, color)
};

struct ACDPage {
  std::vector<ACDBox> boxes;
  std::vector<ACDBracket> brackets;
  std::vector<ACDFraction> fractions;
  std::vector<ACDImage> images;
  std::vector<ACDJigsaw> jigsaws;
  std::vector<ACDLine> lines;
  std::vector<ACDLinking> linkings;
  std::vector<ACDNumberline> numberlines;
  std::vector<ACDPickerWheel> pickerWheels;
  std::vector<ACDText> texts;
  RECORD(boxes, brackets, fractions, images, jigsaws, lines, linkings, numberlines, pickerWheels, texts)
};

struct CEEvent {
  bool earnStar = false, markIncorrect = false;
  std::string eventTag;                        // if it contains "incorrect", triggering it costs a first-attempt star
  std::string hideElementTag, showElementTag;  // hides or shows the page's elements whose eventTag contains this
  std::string spokenText;
  RECORD(earnStar, markIncorrect, eventTag, hideElementTag, showElementTag, spokenText)

  // Only used while the lesson is running.
  bool hasBeenTriggered = false;
  std::vector<std::string> spokenTextKeys;
};

struct Explanation {
  std::vector<ACDPage> pages;
  std::vector<CEEvent> events;
  RECORD(pages, events)
};

}  // namespace CEStructures
