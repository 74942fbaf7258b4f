#include "concepts/scrolling/Layout.h"

#include <algorithm>

#include "concepts/scrolling/Kinds.h"
#include "concepts/scrolling/ScrollingConceptManager.h"

COMPONENT(Layout)
LAYOUT_KIND("custom", "concepts/OneFrameLayout")
LAYOUT_KIND("title", "concepts/OneFrameLayout")
LAYOUT_KIND("spacer", "concepts/OneFrameLayout")
LAYOUT_KIND("twoColumn", "concepts/TwoColumnLayout")
LAYOUT_KIND("fractionDiagram", "concepts/TwoColumnLayout")

void Layout::SetUpFrames() {
  SetHeight(record.height);
  frames = object->GetAllInSubtree<Frame>(true);
}

Ref<Element> Layout::CreateElement(const CDElement& element, Frame& frame) {
  Template kind = ConceptTemplates::Of(element);
  return kind ? Instantiate<Element>(kind, frame.object.Get()) : Ref<Element>();
}

void Layout::Update() {
  if (std::exchange(markedForUpdate, false)) ApplyGlossaryTermsToLayout();
}

void Layout::OnPointerDown(const PointerEvent& event) {
  if (IsToolboxTask()) Page().PrioritiseLayout(*this);
}

Ref<Layout> Layout::Question() const {
  Ref<Layout> above = object->Parent()->Child(object->SiblingIndex() - 1)->Get<Layout>();
  return above && above->Type() == ConceptConstants::layoutTitle ? above : nullptr;
}

int Layout::TaskCount() const {
  if (IsMultipleChoice() || IsToolboxTask()) return 1;
  return std::ranges::count_if(object->GetAllInSubtree<Element>(),
                               [](const Ref<Element>& element) { return element->IsTask(); });
}

void Layout::SetHeight(float height) {
  if (height > 0) object->SetHeight(height);
}

ScrollingConceptManager& Layout::Page() const { return *ConceptConstants::ConceptManager(); }

void Layout::ApplyGlossaryTermsToLayout() {
  using namespace ConceptConstants;
  if (IsMultipleChoice() || IsToolboxTask() || Type() == layoutWordProblem || Type() == layoutTable) return;
  glossaryMatches.clear();
  appliedGlossaryMatches.clear();
  for (const Ref<Element>& element : object->GetAllInSubtree<Element>()) element->ApplyGlossaryTerms();
}

void Layout::Clear() {
  for (const Ref<Frame>& frame : frames) frame->Clear();
}
