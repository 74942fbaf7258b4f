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

// Fits the page again after the window is resized.
void PagedConceptManager::LateUpdate() {
  if (currentPage && currentPage->Parent()->Size() != fittedViewSize) ScaleForMobile();
}

float PagedConceptManager::GetOutermostPoint(SceneObject& element, Side direction) {
  const Rect box = element.LocalRect();
  const Transform place = Transform::Of(element.LocalPosition(), element.Rotation(), element.Scale());
  const Vec2 corners[] = {place.Point({box.Left(), box.Bottom()}), place.Point({box.Left(), box.Top()}),
                          place.Point({box.Right(), box.Top()}), place.Point({box.Right(), box.Bottom()})};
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
  float left = 0, right = 1, top = -Stage::Size().y / 2, bottom = Stage::Size().y / 2;
  auto add = [&](SceneObject& part, Vec2 origin) {
    top = std::max(top, origin.y + PagedConceptManager::GetOutermostPoint(part, Top));
    bottom = std::min(bottom, origin.y + PagedConceptManager::GetOutermostPoint(part, Bottom));
    if (part.Get<Text>()) return;
    left = std::min(left, origin.x + PagedConceptManager::GetOutermostPoint(part, Left));
    right = std::max(right, origin.x + PagedConceptManager::GetOutermostPoint(part, Right));
  };
  LayoutNow(page);
  for (const Ref<SceneObject>& child : page.Children()) {
    if (!child->ActiveSelf()) continue;
    add(*child, {});
    if (child->Get<ConceptElement>()->type != ConceptElement::Kind::Jigsaw) continue;
    for (const Ref<SceneObject>& piece : child->Children()) add(*piece, child->LocalPosition());
  }
  return top < bottom ? Rect() : Rect::FromEdges(left, bottom, right, top);
}

// Makes the page tall enough for its elements, which are anchored to its top edge, and returns their bounds.
static Rect GrowPageAndMeasureContent(SceneObject& page) {
  constexpr float margin = 32;
  const float missing = page.LocalRect().Bottom() - ContentBounds(page).Bottom() + margin;
  if (missing > 0) page.SetHeight(page.Height() + missing);
  return ContentBounds(page);
}

void PagedConceptManager::ScaleForMobile() {
  constexpr float margin = 100, smallest = 0.5f;
  const float largest = isComprehension ? 0.9f : 1.2f;
  if (!currentPage) return;
  std::optional<Rect>& measured = pages[PageIndex()].content;
  if (!measured) measured = GrowPageAndMeasureContent(*currentPage);
  const Rect content = *measured;
  fittedViewSize = currentPage->Parent()->Size();

  const float byWidth = fittedViewSize.x / 2 / (std::max(-content.Left(), content.Right()) + margin);
  const float byHeight = currentPage->Height() / 2 / (std::max(content.Top(), -content.Bottom()) + margin);
  float scale = std::clamp(std::min(byWidth, byHeight), smallest, largest);
  // In a short window, shrink the page until all of it is visible, so that the child doesn't miss a task at the bottom.
  // But don't shrink it if it would become unreadable.
  constexpr float readable = 0.7f, rim = 16;
  if (const float whole = fittedViewSize.y / (content.height + 2 * rim); whole >= readable)
    scale = std::min(scale, whole);
  currentPage->SetScale(scale);

  const bool scrolls = content.height * scale > fittedViewSize.y;
  scroll->content = currentPage;
  scroll->SetEnabled(scrolls);
  if (scroll->scrollBar) scroll->scrollBar->SetActive(scrolls);
  currentPage->SetLocalPosition(
      {0, scrolls ? (fittedViewSize.y - currentPage->Height() * scale) / 2 : -scale * content.Centre().y});
  UpdateBoundsMarkers(content);
}

void PagedConceptManager::UpdateBoundsMarkers(const Rect& contentBounds) {
  if (!lowestMarker || !highestMarker) return;
  lowestMarker->SetActive(BuildSettings::Instance->displayConceptBounds);
  highestMarker->SetActive(BuildSettings::Instance->displayConceptBounds);
  lowestMarker->SetPosition(currentPage->LocalToCanvas().Point({contentBounds.Right(), contentBounds.Bottom()}));
  highestMarker->SetPosition(currentPage->LocalToCanvas().Point({contentBounds.Left(), contentBounds.Top()}));
}
