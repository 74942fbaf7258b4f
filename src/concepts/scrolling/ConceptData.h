// The document of a scrolling lesson: layouts from top to bottom, which contain frames, which contain elements. The
// content builder writes it with these records, and the page reads it.
//
// Sizes and positions are in canvas units. y points down, except in CDHighlight. Missing keys keep their defaults.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/text/Lettering.h"
#include "engine/values/Color.h"
#include "engine/values/Members.h"

struct CDColor {
  float r = 0, g = 0, b = 0, a = 0;
  RECORD(r, g, b, a)

  static constexpr CDColor From(const Color& color) { return {color.r, color.g, color.b, color.a}; }
  constexpr operator Color() const { return {r, g, b, a}; }
};

struct CDElement {
  // The bits of fontStyle.
  enum Style {
    Bold = 1,
    Italic = 2,
    Underline = 4,
    LowerCase = 8,
    UpperCase = 16,
    SmallCapitals = 32,
    Strikethrough = 64,
    Superscript = 128,
    Subscript = 256,
    Highlighted = 512
  };
  // textAlignment combines one of the first six values, for horizontal alignment, with one of the others, for vertical
  // alignment. Flush also stretches the last line of a paragraph. Geometry and Midline centre the visible part of the
  // letters, Baseline centres the line that they stand on, and Middle and Capline centre the capitals.
  enum Alignment {
    Left = 1,
    Centre = 2,
    Right = 4,
    Justified = 8,
    Flush = 16,
    Geometry = 32,
    Top = 256,
    Middle = 512,
    Bottom = 1024,
    Baseline = 2048,
    Midline = 4096,
    Capline = 8192
  };
  static constexpr Lettering LetteringOf(int fontStyle) {
    Lettering letters{.underlined = (fontStyle & Underline) != 0,
                      .struck = (fontStyle & Strikethrough) != 0,
                      .highlighted = (fontStyle & Highlighted) != 0};
    if (fontStyle & SmallCapitals) letters.letterCase = Lettering::Case::SmallCapitals;
    if (fontStyle & UpperCase) letters.letterCase = Lettering::Case::Upper;
    if (fontStyle & LowerCase) letters.letterCase = Lettering::Case::Lower;
    if (fontStyle & Subscript) letters.level = Lettering::Level::Lowered;
    if (fontStyle & Superscript) letters.level = Lettering::Level::Raised;
    return letters;
  }

  std::string type;
  int x = 0, y = 0, width = 0, height = 0, rotation = 0;
  float scaleX = 0, scaleY = 0;
  CDColor fillColor, userFillColor;
  bool isStatic = false, ungraded = false;
  std::vector<std::string> hintContent, hintContentAudio, hintContentTypes;

  // Text, answer boxes and pictures
  std::string text, spokenText, textType, matchText, targetValue, imageName;
  CDColor textColor;
  int fontStyle = 0, textAlignment = 0;
  bool hideSpeaker = false, freeAspect = false;
  std::vector<std::string> dropdownOptions;

  // Used by several kinds, each with its own meaning
  int startingValue = 0, finalValue = 0, maxValue = 0;
  std::vector<int> tileOptionValues, tileOptionRotations;
  std::vector<bool> buttonsActive;
  bool shuffleValues = false;

  // Number lines
  std::string firstValue, step, minTargetValue, maxTargetValue;
  int numberOfSteps = 0, startingPosition = 0;
  std::vector<std::string> hops;
  bool freeformHops = false, hideDivisions = false, hideLabels = false, mixedFractions = false, showFractions = false;
  bool showArrow = true;

  // Ten frames
  bool fillByColumn = false, hideStrikethroughs = false, invisible = false, twentyFrame = false;
  int startingCounterQuantityTenFrame = 0, surplusCounterQuantityTenFrame = 0;
  std::string startingCounterImageName, surplusCounterImageName;

  // Base ten and place value
  std::vector<int> finalValues;
  bool disableGrid = false, disableTableColumn = false, disableTableLabels = false;
  bool showDecimalPoint = false, showNumericalValues = false;
  int minimumColumns = 0;

  // Arrays
  int numberOfTilesAlongXAxis = 0, numberOfTilesAlongYAxis = 0, numberOfUnsortedCounters = 0;
  int targetValueXAxis = 0, targetValueYAxis = 0, numberOfTopTiles = 0, numberOfBottomTiles = 0;
  std::string lockedValueCoordinates, tileCounterImageName, unsortedCounterImageName;

  // Bar models
  std::vector<std::string> distractors, labelData, partData, barData;
  int numberOfParts = 0, numberOfBars = 0;
  std::string symbol;
  bool wholeLabelsAfterModel = false;

  // Tables
  bool customCellSize = false, isFullHeight = false, isFullWidth = false, hasTitleColumn = false, hasTitleRow = false;
  bool squareCells = false, userCanSelectCells = false;
  int customCellHeight = 0, customCellWidth = 0;

  RECORD(height, rotation, scaleX, scaleY, width, x, y, fillColor, userFillColor, textColor, fontStyle, textAlignment,
         hideSpeaker, spokenText, text, textType, imageName, freeAspect, startingValue, finalValue, maxValue,
         tileOptionValues, tileOptionRotations, hops, freeformHops, hideDivisions, hideLabels, mixedFractions,
         showArrow, showFractions, numberOfSteps, startingPosition, firstValue, maxTargetValue, minTargetValue, step,
         fillByColumn, hideStrikethroughs, invisible, twentyFrame, startingCounterQuantityTenFrame,
         surplusCounterQuantityTenFrame, startingCounterImageName, surplusCounterImageName, dropdownOptions,
         buttonsActive, finalValues, disableGrid, disableTableColumn, disableTableLabels, showDecimalPoint,
         showNumericalValues, minimumColumns, hintContent, hintContentAudio, hintContentTypes, isStatic, shuffleValues,
         ungraded, matchText, type, numberOfTilesAlongXAxis, numberOfTilesAlongYAxis, numberOfUnsortedCounters,
         lockedValueCoordinates, targetValueXAxis, targetValueYAxis, tileCounterImageName, unsortedCounterImageName,
         numberOfTopTiles, numberOfBottomTiles, distractors, labelData, partData, numberOfParts, symbol, barData,
         numberOfBars, wholeLabelsAfterModel, targetValue, customCellSize, isFullHeight, isFullWidth, hasTitleColumn,
         hasTitleRow, squareCells, userCanSelectCells, customCellHeight, customCellWidth)
};

// Part of a layout: a column, an option, a tile or a cell of a table.
struct CDFrame {
  std::vector<CDElement> elements;
  bool correct = false, highlighted = false, isTitle = false, lockInPosition = false, selected = false;
  bool startInCategory = false;
  int categorySelected = 0, columnIndex = 0, rowIndex = 0, order = 0;
  std::vector<std::string> permittedTypes;
  std::string attachedTo, target, targetRow;

  RECORD(elements, correct, highlighted, isTitle, lockInPosition, selected, startInCategory, categorySelected,
         columnIndex, rowIndex, order, permittedTypes, attachedTo, target, targetRow)
};

struct CDLayout {
  std::string type;
  std::vector<CDFrame> frames, tableCellFrames;
  int height = 0;
  std::string section;        // "letsLearn", "yourTurn", "challenge" or "break"
  std::string excludedTerms;  // separated by commas
  bool isLayoutHorizontal = false, isHalfWidth = false, shuffled = false, requireAllCorrect = false;
  bool scaleBothColumnsEqually = false, scaleLeftColumnEqually = false, scaleRightColumnEqually = false;
  bool scaleTiles = false;
  int numberOfPairs = 0, numberOfTopTiles = 0, numberOfBottomTiles = 0, numberOfTiles = 0;

  RECORD(frames, tableCellFrames, isLayoutHorizontal, isHalfWidth, scaleBothColumnsEqually, scaleLeftColumnEqually,
         scaleRightColumnEqually, scaleTiles, shuffled, requireAllCorrect, height, numberOfPairs, section,
         excludedTerms, type, numberOfTopTiles, numberOfBottomTiles, numberOfTiles)
};

// A rectangle that a highlighted phrase lights up. x is relative to the page's centre. y is relative to the bottom of
// the header, and negative below it.
struct CDHighlight {
  int height = 0, width = 0, x = 0, y = 0;
  std::string color;  // "blue" or "orange"
  RECORD(height, width, x, y, color)
};

struct ConceptData {
  std::string title, spokenTitle, id, notes, curriculum = "eng";
  std::vector<std::string> tags, excludedTerms;
  std::string firstSaved, lastSaved;
  std::vector<CDLayout> layouts;
  std::optional<std::vector<CDHighlight>> highlights;

  RECORD(title, spokenTitle, id, notes, curriculum, tags, excludedTerms, firstSaved, lastSaved, layouts, highlights)
};
