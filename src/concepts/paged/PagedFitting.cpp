// Shows a page, and fits it into the view.
#include "concepts/paged/PagedConceptManager.h"
#include "concepts/paged/elements/ConceptElement.h"
#include "core/BuildSettings.h"
#include "engine/objects/Stage.h"
#include "engine/ui/Layout.h"

int PagedConceptManager::PageIndex() const {
  const auto shown = std::ranges::find(pages, currentPage, &Page::object);
  return shown == pages.end() ? -1 : int(shown - pages.begin());
}

void PagedConceptManager::ShowPage(int index) {
  if (index < 0 || index >= PageCount()) return;
  StopTTS();
  if (pickerModal) pickerModal->Hide();

  currentPage = pages[index].object;
  for (const Ref<SceneObject>& page : pageTemplate->Parent()->Children()) page->SetActive(page == currentPage);
  for (int i = 0; i < int(pageButtons.size()); ++i) pageButtons[i]->SetOpacity(i == index ? 1 : 0.6f);

  ScaleForMobile();
  StartPlaying();
}

void PagedConceptManager::RefitPage(const SceneObject& changed) {
  for (Page& page : pages)
    if (page.object.Get() == &changed) page.content.reset();
  if (currentPage.Get() == &changed) ScaleForMobile();
}

// Fits the page again after the window is resized. An open list would no longer be at its wheel.
void PagedConceptManager::LateUpdate() {
  const bool isFitted = !currentPage || currentPage->Parent()->Size() == fittedViewSize;
  if (isFitted) return;
  if (pickerModal) pickerModal->Hide();
  ScaleForMobile();
}

float PagedConceptManager::GetOutermostPoint(SceneObject& element, Side direction) {
  const Rect rect = element.LocalRect();
  const Transform toParent = Transform::Of(element.LocalPosition(), element.Rotation(), element.Scale());
  const Vec2 corners[] = {toParent.Point({rect.Left(), rect.Bottom()}), toParent.Point({rect.Left(), rect.Top()}),
                          toParent.Point({rect.Right(), rect.Top()}), toParent.Point({rect.Right(), rect.Bottom()})};
  switch (direction) {
    case Side::Left: return std::ranges::min(corners, {}, &Vec2::x).x;
    case Side::Right: return std::ranges::max(corners, {}, &Vec2::x).x;
    case Side::Top: return std::ranges::max(corners, {}, &Vec2::y).y;
    case Side::Bottom: return std::ranges::min(corners, {}, &Vec2::y).y;
  }
  return 0;
}

// Returns the bounds of the page's content. They always include the page's vertical centre line, and ignore the width
// of text elements.
static Rect ContentBounds(SceneObject& page) {
  using enum PagedConceptManager::Side;
  float left = 0, right = 1;
  float top = -Stage::Size().y / 2, bottom = Stage::Size().y / 2;  // the wrong way round until there is an element
  auto include = [&](SceneObject& object, Vec2 parentPosition) {
    top = std::max(top, parentPosition.y + PagedConceptManager::GetOutermostPoint(object, Top));
    bottom = std::min(bottom, parentPosition.y + PagedConceptManager::GetOutermostPoint(object, Bottom));
    const bool isText = bool(object.Get<Text>());
    if (isText) return;
    left = std::min(left, parentPosition.x + PagedConceptManager::GetOutermostPoint(object, Left));
    right = std::max(right, parentPosition.x + PagedConceptManager::GetOutermostPoint(object, Right));
  };

  LayoutNow(page);
  for (const Ref<SceneObject>& element : page.Children()) {
    if (!element->ActiveSelf()) continue;
    include(*element, {});
    const bool isJigsaw = element->Get<ConceptElement>()->type == ConceptElement::Kind::Jigsaw;
    if (!isJigsaw) continue;
    for (const Ref<SceneObject>& piece : element->Children()) include(*piece, element->LocalPosition());
  }
  const bool isEmpty = top < bottom;
  return isEmpty ? Rect() : Rect::FromEdges(left, bottom, right, top);
}

// Makes the page tall enough for its elements, which are anchored to its top edge, and returns their bounds.
static Rect GrowPageAndMeasureContent(SceneObject& page) {
  constexpr float margin = 32;
  const float missing = page.LocalRect().Bottom() - ContentBounds(page).Bottom() + margin;
  if (missing > 0) page.SetHeight(page.Height() + missing);
  return ContentBounds(page);
}

void PagedConceptManager::ScaleForMobile() {
  if (!currentPage) return;
  std::optional<Rect>& measured = pages[PageIndex()].content;
  if (!measured) measured = GrowPageAndMeasureContent(*currentPage);
  const Rect content = *measured;
  fittedViewSize = currentPage->Parent()->Size();
  const float scale = ScaleToFit(content);
  currentPage->SetScale(scale);

  const bool canScroll = content.height * scale > fittedViewSize.y;
  SetScrollable(canScroll);
  const float yAtTop = (fittedViewSize.y - currentPage->Height() * scale) / 2;
  const float yInMiddle = -scale * content.Centre().y;
  currentPage->SetLocalPosition({0, canScroll ? yAtTop : yInMiddle});
  UpdateBoundsMarkers(content);
}

void PagedConceptManager::SetScrollable(bool canScroll) {
  scroll->content = currentPage;
  scroll->SetEnabled(canScroll);
  if (scroll->scrollBar) scroll->scrollBar->SetActive(canScroll);
}

float PagedConceptManager::ScaleToFit(const Rect& content) const {
  constexpr float margin = 100, minScale = 0.5f;
  const float maxScale = isComprehension ? 0.9f : 1.2f;
  const float widerHalf = std::max(-content.Left(), content.Right());
  const float tallerHalf = std::max(content.Top(), -content.Bottom());
  const float scaleToViewWidth = fittedViewSize.x / 2 / (widerHalf + margin);
  // Not the view's height, or a long page would become tiny. The child can scroll it instead.
  const float scaleToPageHeight = currentPage->Height() / 2 / (tallerHalf + margin);
  const float scale = std::clamp(std::min(scaleToViewWidth, scaleToPageHeight), minScale, maxScale);

  // In a short window, shrink the page until all of it is visible, so that the child doesn't miss a task at the bottom.
  // But don't shrink it if it would become unreadable.
  constexpr float minReadableScale = 0.7f, rim = 16;
  const float scaleToShowAll = fittedViewSize.y / (content.height + 2 * rim);
  return scaleToShowAll >= minReadableScale ? std::min(scale, scaleToShowAll) : scale;
}

void PagedConceptManager::UpdateBoundsMarkers(const Rect& contentBounds) {
  if (!lowestMarker || !highestMarker) return;
  lowestMarker->SetActive(BuildSettings::Instance->displayConceptBounds);
  highestMarker->SetActive(BuildSettings::Instance->displayConceptBounds);
  lowestMarker->SetPosition(currentPage->LocalToCanvas().Point({contentBounds.Right(), contentBounds.Bottom()}));
  highestMarker->SetPosition(currentPage->LocalToCanvas().Point({contentBounds.Left(), contentBounds.Top()}));
}
