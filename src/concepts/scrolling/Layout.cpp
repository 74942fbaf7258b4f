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
  const Template kind = ConceptTemplates::Of(element);
  if (!kind) return {};
  return Instantiate<Element>(kind, frame.object.Get());
}

void Layout::Update() {
  if (!markedForUpdate) return;
  markedForUpdate = false;
  ApplyGlossaryTermsToLayout();
}

void Layout::OnPointerDown(const PointerEvent& event) {
  if (IsToolboxTask()) Page().PrioritiseLayout(*this);
}

Ref<Layout> Layout::Question() const {
  // Never null, because the page's header is above the first layout.
  const Ref<SceneObject> above = object->Parent()->Child(object->SiblingIndex() - 1);
  const Ref<Layout> layout = above->Get<Layout>();
  const bool isTitle = layout && layout->Type() == ConceptConstants::layoutTitle;
  return isTitle ? layout : nullptr;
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
  const bool isTask = IsMultipleChoice() || IsToolboxTask();  // a tap on its text chooses an answer
  if (isTask || Type() == layoutWordProblem || Type() == layoutTable) return;

  glossaryMatches.clear();
  appliedGlossaryMatches.clear();
  for (const Ref<Element>& element : object->GetAllInSubtree<Element>()) element->ApplyGlossaryTerms();
}

void Layout::Clear() {
  for (const Ref<Frame>& frame : frames) frame->Clear();
}
