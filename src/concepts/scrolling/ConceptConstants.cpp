#include "concepts/scrolling/ConceptConstants.h"

#include <algorithm>

#include "concepts/scrolling/ScrollingConceptManager.h"
#include "engine/objects/Stage.h"

namespace ConceptConstants {

Ref<ScrollingConceptManager> ConceptManager() {
  static Ref<ScrollingConceptManager> found;
  if (!found) found = Stage::Scene().GetInSubtree<ScrollingConceptManager>(true);
  return found;
}

bool Names::Contains(std::string_view name) const { return std::ranges::find(*this, name) != end(); }

const Names tabSwitchElements = {elementFractionInput, elementTextInput, elementTextInputInline};
const Names toolboxElements = {elementArrays,          elementBase10,
                               elementClock,           elementComparisonBarModel,
                               elementFractionDiagram, elementFractionInput,
                               elementHopNumberline,   elementLabelNumberline,
                               elementNumberTile,      elementPartWholeBarModel,
                               elementPlaceValue,      elementRekenrek,
                               elementTable,           elementTenFrame,
                               elementTextInput,       elementTextInputInline};
const Names toolboxLayouts = {layoutSorting, layoutJoining, layoutOrdering};

const Names acceptedSymbols = [] {
  Names symbols = {"£", "$", "¢", "€", "%", "~", "`", "!"};
  for (const char* power : {"", "^2", "^3"}) {
    for (std::string unit : {"cm", "m", "km", "in", "ft", "g", "kg", "lbs", "ml", "l", "oz", "gal", "qt", "pt", "c"})
      symbols.push_back(unit + power);
  }
  return symbols;
}();

}  // namespace ConceptConstants
