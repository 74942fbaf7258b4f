// Decides which element or layout the toolbox serves: the one that was touched, or otherwise usually the highest one in
// view.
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
Pick<T> FocusedOrNearest(const std::vector<Ref<T>>& candidates, const Ref<T>& focused, auto distanceOf) {
  Pick<T> nearest;
  for (const Ref<T>& candidate : candidates) {
    const std::optional<float> distance = distanceOf(*candidate);
    if (!distance) continue;
    if (candidate == focused) return {candidate, *distance};
    if (*distance < nearest.distance) nearest = {candidate, *distance};
  }
  return nearest;
}

// Returns the elements or layouts that the child can still check or reset.
template <class T>
std::vector<Ref<T>> OpenTasks(const SceneObject& page) {
  auto isClosed = [](const Ref<T>& task) { return task->markedCorrect || (task->Ungraded() && !task->AllowReset()); };
  std::vector<Ref<T>> tasks = page.GetAllInSubtree<T>();
  std::erase_if(tasks, isClosed);
  return tasks;
}

struct Actions {
  Callback<> grade, reset;  // empty if the task can't be checked or reset
};

template <class T>
Actions ActionsOf(T& task) {
  Actions actions;
  if (!task.Ungraded()) actions.grade = Callback<>(&task, [&task] { task.Grade(); });
  if (task.AllowReset()) actions.reset = Callback<>(&task, [&task] { task.Reset(); });
  return actions;
}

}  // namespace PageFocus

void ScrollingConceptManager::UpdateToolbox(bool skipToolboxAnimation) {
  if (!ConceptLoaded) return;
  auto elements = PageFocus::OpenTasks<Element>(*page);
  const auto layouts = PageFocus::OpenTasks<Layout>(*page);
  std::erase_if(elements, [](const Ref<Element>& element) { return element->IsStatic() || element->IsInTableCell(); });
  DropClosedFocus(elements, layouts);

  constexpr float nearBottom = 0.01f;
  const bool isAtBottom = scrollView->Position().y < nearBottom;
  if (isAtBottom) return toolbox->SlideOut();  // it would cover the button that leads to the questions

  const bool isNextButtonIgnored = toolbox->IsNextButtonVisible() && IsScrolling();  // the child scrolls on instead
  if (isNextButtonIgnored) {
    HideResponse();
    toolbox->SlideOut();  // from now on, the Next button doesn't count as visible
  }
  ChooseToolboxTarget(elements, layouts);
  if (!toolbox->IsNextButtonVisible()) DetermineToolboxDisplay(skipToolboxAnimation);
}

void ScrollingConceptManager::DropClosedFocus(const std::vector<Ref<Element>>& openElements,
                                              const std::vector<Ref<Layout>>& openLayouts) {
  const bool isElementOpen = std::ranges::count(openElements, focusedElement) > 0;
  const bool isLayoutOpen = std::ranges::count(openLayouts, focusedLayout) > 0;
  if (!isElementOpen) focusedElement = nullptr;
  if (!isLayoutOpen) focusedLayout = nullptr;
}

void ScrollingConceptManager::ChooseToolboxTarget(const std::vector<Ref<Element>>& elements,
                                                  const std::vector<Ref<Layout>>& layouts) {
  const float viewTop = PageY(*viewport, viewport->LocalRect().Top());
  const float viewBottom = viewTop - viewport->Height();
  // From its middle down to `lowestNeeded`, a task has to be in view.
  auto distanceFromTop = [&](float middle, float lowestNeeded) -> std::optional<float> {
    const bool isInView = middle <= viewTop && lowestNeeded >= viewBottom;
    if (!isInView) return {};
    return viewTop - middle;
  };
  auto element = PageFocus::FocusedOrNearest(elements, focusedElement, [&](const Element& candidate) {
    const float middle = PageY(*candidate.object);
    const float bottom = middle + candidate.object->LocalRect().Bottom();
    return distanceFromTop(middle, bottom);
  });
  auto layout = PageFocus::FocusedOrNearest(layouts, focusedLayout, [&](const Layout& candidate) {
    const float middle = PageY(*candidate.object, candidate.object->LocalRect().Centre().y);
    return distanceFromTop(middle, middle);
  });

  // Until the child solves it or scrolls, the task that they have touched comes before any other in view.
  constexpr float beforeAllInView = -1;
  if (prioritisedElement && !prioritisedElement->markedCorrect) element = {prioritisedElement, beforeAllInView};
  if (prioritisedLayout && !prioritisedLayout->markedCorrect) layout = {prioritisedLayout, beforeAllInView};

  // In the layout of a table, the toolbox serves the table, which is an element.
  const bool isTable = layout.target && layout.target->Type() == ConceptConstants::layoutTable;
  const bool layoutWins = !element.target || (!isTable && layout.distance < element.distance);
  focusedElement = layoutWins ? nullptr : element.target;
  focusedLayout = layoutWins ? layout.target : nullptr;
}

bool ScrollingConceptManager::TargetUsesToolbox() const {
  return (focusedElement && focusedElement->UsesToolbox()) || (focusedLayout && focusedLayout->IsToolboxTask());
}

void ScrollingConceptManager::DetermineToolboxDisplay(bool skipToolboxAnimation) {
  if (!TargetUsesToolbox()) return toolbox->Hide();
  toolbox->ClearFloatingContent();
  const PageFocus::Actions actions =
      focusedLayout ? PageFocus::ActionsOf(*focusedLayout) : PageFocus::ActionsOf(*focusedElement);
  if (!actions.grade && !actions.reset) return toolbox->Hide();

  const bool servesTarget = toolbox->currentElement == focusedElement && toolbox->currentLayout == focusedLayout;
  const bool isShown = toolbox->IsActive() && !toolbox->IsNextButtonVisible();
  if (servesTarget && isShown) return;
  toolbox->Show(focusedElement, focusedLayout, actions.grade, actions.reset, skipToolboxAnimation);
}

void ScrollingConceptManager::FocusElement(Element& element, Callback<> onComplete) {
  const bool isHidden = IsEndHidden(element);
  if (focusedElement == &element && !isHidden) return;

  focusing.Stop();
  HideResponse();
  const float distanceFromMiddle = PageY(*element.object) - PageY(*viewport, viewport->LocalRect().Centre().y);
  const bool isFarFromMiddle = std::abs(distanceFromMiddle) > viewport->Height() / 4;
  if (isHidden || isFarFromMiddle) {
    focusing = ScrollAndFocus(&element, onComplete);
    return;
  }
  SetFocus(element);
  onComplete.Call();
}

// Returns the sentence if the element is a box in one, or else the element itself.
static const SceneObject& SentenceOrSelf(const Element& element) {
  const Ref<Element> sentence = element.object->Parent()->GetInParents<Element>();
  return sentence ? *sentence->object : *element.object;
}

// Returns how high the top of the view can be before the toolbox covers a part of the element. If the element doesn't
// fit above the toolbox, there is no limit, as the child has to scroll anyway.
float ScrollingConceptManager::MaxViewTopShowingEndOf(const Element& element) const {
  const float heightAboveToolbox = viewport->Height() - toolbox->Height();
  const SceneObject& whole = SentenceOrSelf(element);
  if (whole.Height() > heightAboveToolbox) return std::numeric_limits<float>::max();
  return PageY(whole, whole.LocalRect().Bottom()) + heightAboveToolbox;
}

bool ScrollingConceptManager::IsEndHidden(const Element& element) const {
  constexpr float rounding = 1;
  const float viewTop = PageY(*viewport, viewport->LocalRect().Top());
  return viewTop > MaxViewTopShowingEndOf(element) + rounding;
}

// Returns the position with the question at the top of the view, or below the response message if there is room.
float ScrollingConceptManager::ViewTopForQuestion(const Element& element, float roomBelow) const {
  const Ref<Layout> row = element.object->GetInParents<Layout>();
  const Ref<Layout> question = row->Question();
  const SceneObject& highest = question ? *question->object : *row->object;
  const float top = PageY(highest, highest.LocalRect().Top());
  const float bottom = PageY(*row->object, row->object->LocalRect().Bottom());
  const float taskHeight = top - bottom;
  const float roomAbove = viewport->Height() - toolbox->Height() - roomBelow - taskHeight;
  const float spaceAbove = std::clamp(roomAbove, 0.f, ResponseBottom());
  return top + spaceAbove;
}

void ScrollingConceptManager::ScrollToQuestionOf(const Element& element, float roomBelow) {
  const float wantedPosition = ScrollPositionForTop(ViewTopForQuestion(element, roomBelow));
  const float position = std::max(wantedPosition, MinScrollPosition());
  const bool isFurtherDown = position < FinalScrollPosition();  // 0 is the bottom of the page
  if (isFurtherDown) GlideTo(position);
}

// Returns the position that shows the question and all of the element. If the toolbox already serves this sentence,
// only shows the sentence's end, because the number pad needs the room above it.
float ScrollingConceptManager::ViewTopForFocus(const Element& element) const {
  const bool isInSentence = &SentenceOrSelf(element) != element.object.Get();
  const bool isServedSentence = isInSentence && focusedElement == &element;
  const float maxViewTop = MaxViewTopShowingEndOf(element);
  return isServedSentence ? maxViewTop : std::min(ViewTopForQuestion(element, 0), maxViewTop);
}

Routine ScrollingConceptManager::ScrollAndFocus(Ref<Element> element, Callback<> onComplete) {
  // The number pad opens before the page moves, so it's placed for this position.
  glideTarget = std::clamp(ScrollPositionForTop(ViewTopForFocus(*element)), 0.f, 1.f);

  // The page mustn't move under the finger. If the child goes on to scroll, they have chosen their own position.
  co_await Until([this] { return !Input::IsFingerDown() || scrollView->IsDragged(); });
  if (scrollView->IsDragged()) co_return;

  co_await GlideTo(glideTarget);
  co_await NextFrame();
  if (element->markedCorrect) co_return;
  SetFocus(*element);
  onComplete.Call();
}

void ScrollingConceptManager::SetFocus(Element& element) {
  focusedElement = &element;
  focusedLayout = nullptr;
  DetermineToolboxDisplay(/*skipToolboxAnimation=*/true);
}

// Hides the response to the last answer, which would cover the task that the child is working on now.
void ScrollingConceptManager::PrioritiseElement(Element& element) {
  if (element.IsStatic() || element.markedCorrect) return;
  HideResponse();
  FocusElement(element);
  prioritisedElement = &element;
  prioritisedLayout = nullptr;
  UpdateToolbox(/*skipToolboxAnimation=*/false);
}

void ScrollingConceptManager::PrioritiseLayout(Layout& layout) {
  if (layout.markedCorrect) return;
  HideResponse();
  prioritisedElement = nullptr;
  prioritisedLayout = &layout;
  UpdateToolbox(/*skipToolboxAnimation=*/false);
}
