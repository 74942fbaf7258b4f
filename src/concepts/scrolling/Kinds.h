// Finds the template for a record's `type`. Each kind registers its template in its own file:
//
//   ELEMENT_KIND("text", "concepts/CEText")
//   ELEMENT_KIND("countingFrame/20", "concepts/CERekenrek")   // only for this maxValue
//   LAYOUT_KIND("ordering", "concepts/CLOrdering")
//   LAYOUT_KIND("section/break", "concepts/SectionBreak")     // only for this section
//   TOOLBOX_PANEL("hopNumberLine", "concepts/TBHopNumberLine")
//
// Elements that only exist inside their own layout, such as "table", aren't registered: see Layout::CreateElement.
#pragma once

#include "concepts/scrolling/ConceptData.h"
#include "engine/objects/Layouts.h"

namespace ConceptTemplates {

enum class Family { Element, Layout, Panel };
bool Add(Family family, const char* type, const char* templateName);

// These return an empty template if the kind is unknown.
Template Of(const CDElement& record);
Template Of(const CDLayout& record);
Template ToolboxPanelTemplate(const std::string& elementType);

}  // namespace ConceptTemplates

#define CONCEPT_KIND_NAME(number) CONCEPT_KIND_NAMED(number)
#define CONCEPT_KIND_NAMED(number) conceptKind##number
#define CONCEPT_KIND(family, type, name)                              \
  [[maybe_unused]] static const bool CONCEPT_KIND_NAME(__COUNTER__) = \
      ConceptTemplates::Add(ConceptTemplates::Family::family, type, name);
#define ELEMENT_KIND(type, name) CONCEPT_KIND(Element, type, name)
#define LAYOUT_KIND(type, name) CONCEPT_KIND(Layout, type, name)
#define TOOLBOX_PANEL(type, name) CONCEPT_KIND(Panel, type, name)
