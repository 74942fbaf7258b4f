// Decides which element or layout the toolbox serves: the one that was touched, or otherwise the highest one in view.
#include <algorithm>
#include <cmath>
#include <limits>

#include "concepts/scrolling/ScrollingConceptManager.h"

namespace PageFocus {

template <class T>
struct Pick {
  Ref<T> target;
  float distance = std::numeric_limits<float>::max();  // from the top of the view
};

// Returns the focused candidate if it's in view, or otherwise the nearest one. `distanceOf` returns nothing for
// candidates that are out of view.
template <class T>
Pick<T> Nearest(const std::vector<Ref<T>>& candidates, const Ref<T>& focused, auto distanceOf) {
  Pick<T> pick;
  for (const Ref<T>& candidate : candidates) {
    std::optional<float> distance = distanceOf(*candidate);
    if (distance && candidate == focused) return {candidate, *distance};
    if (distance && *distance < pick.distance) pick = {candidate, *distance};
  }
  return pick;
}

template <class T>
std::vector<Ref<T>> Open(const SceneObject& page) {
  std::vector<Ref<T>> open = page.GetAllInSubtree<T>();
  std::erase_if(open,
                [](const Ref<T>& task) { return task->markedCorrect || (task->Ungraded() && !task->AllowReset()); });
  return open;
}

template <class T>
std::pair<Callback<>, Callback<>> GradeAndReset(T& target) {
  return {target.Ungraded() ? Callback<>() : Callback<>(&target, [&target] { target.Grade(); }),
          target.AllowReset() ? Callback<>(&target, [&target] { target.Reset(); }) : Callback<>()};
}

}  // namespace PageFocus

void ScrollingConceptManager::UpdateToolbox(bool skipToolboxAnimation) {
  constexpr float veryBottom = 0.01f;
  if (!ConceptLoaded) return;
  auto elements = PageFocus::Open<Element>(*page);
  auto layouts = PageFocus::Open<Layout>(*page);
  std::erase_if(elements, [](const Ref<Element>& element) { return element->IsStatic() || element->IsInTableCell(); });
  if (!std::ranges::count(elements, focusedElement)) focusedElement = nullptr;
  if (!std::ranges::count(layouts, focusedLayout)) focusedLayout = nullptr;
  if (scrollView->Position().y < veryBottom) return toolbox->SlideOut();

  if (toolbox->IsNextButtonVisible() && IsScrolling()) {
    HideResponse();
    toolbox->SlideOut();
  }
  ChooseToolboxTarget(elements, layouts);
  if (!toolbox->IsNextButtonVisible()) DetermineToolboxDisplay(skipToolboxAnimation);
}

void ScrollingConceptManager::ChooseToolboxTarget(const std::vector<Ref<Element>>& elements,
                                                  const std::vector<Ref<Layout>>& layouts) {
  const float top = PageY(*viewport, viewport->LocalRect().Top()), toolLine = top - viewport->Height();
  auto distance = [&](float middle, float lowest) {
    return middle <= top && lowest >= toolLine ? std::optional(top - middle) : std::nullopt;
  };
  auto element = PageFocus::Nearest(elements, focusedElement, [&](const Element& candidate) {
    float middle = PageY(*candidate.object);
    return distance(middle, middle + candidate.object->LocalRect().Bottom());
  });
  auto layout = PageFocus::Nearest(layouts, focusedLayout, [&](const Layout& candidate) {
    float middle = PageY(*candidate.object, candidate.object->LocalRect().Centre().y);
    return distance(middle, middle);
  });

  // Until it's solved, the task that the child has touched comes before any other in view.
  if (prioritisedElement && !prioritisedElement->markedCorrect) element = {prioritisedElement, -1};
  if (prioritisedLayout && !prioritisedLayout->markedCorrect) layout = {prioritisedLayout, -1};
  bool isTable = layout.target && layout.target->Type() == ConceptConstants::layoutTable;
  bool layoutWins = !element.target || (!isTable && layout.distance < element.distance);
  focusedElement = layoutWins ? nullptr : element.target;
  focusedLayout = layoutWins ? layout.target : nullptr;
}

bool ScrollingConceptManager::TargetUsesToolbox() const {
  return (focusedElement && focusedElement->UsesToolbox()) || (focusedLayout && focusedLayout->IsToolboxTask());
}

void ScrollingConceptManager::DetermineToolboxDisplay(bool skipToolboxAnimation) {
  if (!TargetUsesToolbox()) return toolbox->Hide();
  toolbox->ClearFloatingContent();
  auto [grade, reset] =
      focusedLayout ? PageFocus::GradeAndReset(*focusedLayout) : PageFocus::GradeAndReset(*focusedElement);
  if (!grade && !reset) return toolbox->Hide();
  bool isServed = toolbox->currentElement == focusedElement && toolbox->currentLayout == focusedLayout;
  if (!isServed || !toolbox->IsActive() || toolbox->IsNextButtonVisible())
    toolbox->Show(focusedElement, focusedLayout, grade, reset, skipToolboxAnimation);
}

void ScrollingConceptManager::FocusElement(Element& element, Callback<> onComplete) {
  constexpr float rounding = 1;
  const bool isHidden = PageY(*viewport, viewport->LocalRect().Top()) > MaxViewTopShowingEndOf(element) + rounding;
  if (focusedElement == &element && !isHidden) return;
  focusing.Stop();
  HideResponse();
  float fromMiddle = PageY(*element.object) - PageY(*viewport, viewport->LocalRect().Centre().y);
  if (isHidden || std::abs(fromMiddle) > viewport->Height() / 4) focusing = ScrollAndFocus(&element, onComplete);
  else SetFocus(element, onComplete);
}

// Returns the sentence if the element is a box in one, or else the element itself.
static const SceneObject& SentenceOrSelf(const Element& element) {
  const Ref<Element> sentence = element.object->Parent()->GetInParents<Element>();
  return sentence ? *sentence->object : *element.object;
}

// Returns how high the top of the view can be before the toolbox covers a part of the element. If the element doesn't
// fit above the toolbox, there is no limit, as the child has to scroll anyway.
float ScrollingConceptManager::MaxViewTopShowingEndOf(const Element& element) const {
  const float room = viewport->Height() - toolbox->Height();
  const SceneObject& whole = SentenceOrSelf(element);
  if (whole.Height() > room) return std::numeric_limits<float>::max();
  return PageY(whole, whole.LocalRect().Bottom()) + room;
}

// Returns the position with the question at the top of the view, or below the response message if there is room.
float ScrollingConceptManager::ViewTopForQuestion(const Element& element, float roomBelow) const {
  const Ref<Layout> row = element.object->GetInParents<Layout>();
  const SceneObject& first = row->Question() ? *row->Question()->object : *row->object;
  const float top = PageY(first, first.LocalRect().Top());
  const float foot = PageY(*row->object, row->object->LocalRect().Bottom());
  const float room = viewport->Height() - toolbox->Height() - roomBelow - (top - foot);
  return top + std::clamp(room, 0.f, ResponseBottom());
}

void ScrollingConceptManager::ScrollToQuestionOf(const Element& element, float roomBelow) {
  const float position = std::max(ScrollPositionForTop(ViewTopForQuestion(element, roomBelow)), MinScrollPosition());
  if (position < FinalScrollPosition()) GlideTo(position);
}

Routine ScrollingConceptManager::ScrollAndFocus(Ref<Element> element, Callback<> onComplete) {
  const bool isServedSentence = focusedElement == element && &SentenceOrSelf(*element) != element->object.Get();
  // If the toolbox already serves this sentence, only scrolls far enough to show its end, because the number pad needs
  // the room above it.
  const float highest = MaxViewTopShowingEndOf(*element);
  const float view = isServedSentence ? highest : std::min(ViewTopForQuestion(*element, 0), highest);
  glideTarget = std::clamp(ScrollPositionForTop(view), 0.f, 1.f);  // the number pad is already placed for this position

  // The page mustn't move under the finger. If the child goes on to scroll, they have chosen their own position.
  co_await Until([this] { return !Input::IsFingerDown() || scrollView->IsDragged(); });
  if (scrollView->IsDragged()) co_return;
  co_await GlideTo(glideTarget);
  co_await NextFrame();
  if (!element->markedCorrect) SetFocus(*element, onComplete);
}

void ScrollingConceptManager::SetFocus(Element& element, const Callback<>& onComplete) {
  focusedElement = &element;
  focusedLayout = nullptr;
  DetermineToolboxDisplay(true);
  onComplete.Call();
}

// Hides the response to the last answer, which would cover the task that the child is working on now.
void ScrollingConceptManager::PrioritiseElement(Element& element) {
  if (element.IsStatic() || element.markedCorrect) return;
  HideResponse();
  FocusElement(element);
  prioritisedElement = &element;
  prioritisedLayout = nullptr;
  UpdateToolbox(false);
}

void ScrollingConceptManager::PrioritiseLayout(Layout& layout) {
  if (layout.markedCorrect) return;
  HideResponse();
  prioritisedElement = nullptr;
  prioritisedLayout = &layout;
  UpdateToolbox(false);
}
