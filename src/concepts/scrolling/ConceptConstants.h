// Shared by all parts of a scrolling lesson: access to its page, and the names of its kinds of elements and layouts.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "concepts/scrolling/PageMetrics.h"
#include "engine/objects/Ref.h"

class ScrollingConceptManager;

namespace ConceptConstants {

// Returns the page of the current scene, even if it's hidden, or null if there is none.
Ref<ScrollingConceptManager> ConceptManager();

struct Names : std::vector<std::string> {
  using std::vector<std::string>::vector;
  bool Contains(std::string_view name) const;
};

extern const Names tabSwitchElements;  // the Tab key moves from a number box to the next of these
extern const Names toolboxElements, toolboxLayouts;
extern const Names acceptedSymbols;  // units of bar models

// Delays are in milliseconds, and scrollTime is in seconds.
inline constexpr int clickDelay = 300, doubleClickDelay = 300, tabDelay = 100;
inline constexpr float scrollTime = 0.5f;
inline constexpr int columnWidth = 80, gutterWidth = 24, dropShadowThickness = 6;
inline constexpr int maxTextInputDigits = 10;
inline constexpr char defaultImage[] = "imageMissing";

inline constexpr char clockKS1[] = "KS1", clockKS2[] = "KS2";
inline constexpr char diagramBar[] = "Bar", diagramCircle[] = "Circle";
inline constexpr char labelDecimal[] = "Decimal", labelFraction[] = "Fraction", labelNone[] = "None",
                      labelNumerator[] = "Numerator", labelPercentage[] = "Percentage";

inline constexpr char elementArrays[] = "arrays", elementBase10[] = "base10", elementClock[] = "clock",
                      elementComparisonBarModel[] = "comparisonBarModel", elementDropdown[] = "dropdown",
                      elementEquationInline[] = "equationInline", elementFractionDiagram[] = "fractionDiagram",
                      elementFractionInput[] = "fractionInput", elementHighlight[] = "highlight",
                      elementHopNumberline[] = "hopNumberLine", elementImage[] = "image",
                      elementLabelNumberline[] = "labelNumberLine", elementNumberTile[] = "numberTile",
                      elementPartWholeBarModel[] = "partWholeBarModel", elementPlaceValue[] = "placeValue",
                      elementRekenrek[] = "countingFrame", elementTable[] = "table", elementTenFrame[] = "tenFrame",
                      elementText[] = "text", elementTextInput[] = "textInput",
                      elementTextInputInline[] = "textInputInline";

inline constexpr char layoutSorting[] = "sorting", layoutJoining[] = "joining",
                      layoutHopNumberLine[] = "layoutHopNumberLine", layoutOrdering[] = "ordering",
                      layoutTitle[] = "title", layoutTwoColumn[] = "twoColumn", layoutCustom[] = "custom",
                      layoutSpacer[] = "spacer", layoutTable[] = "table", layoutWordProblem[] = "wordProblem";

}  // namespace ConceptConstants
