#include "engine/ui/PagedScrollView.h"

#include <algorithm>
#include <cmath>

#include "engine/objects/Layouts.h"
#include "engine/ui/Layout.h"

COMPONENT(PagedScrollView)
ELEMENT(pages, "PagedScrollView", "Mask", "Graphic")

void PagedScrollView::Awake() {
  ScrollView::Awake();
  page = 0;
  if (nextButton)
    nextButton->onClick.Add(this, [this] {
      if (IsActiveAndEnabled()) Next();
    });
  if (previousButton)
    previousButton->onClick.Add(this, [this] {
      if (IsActiveAndEnabled()) Previous();
    });
  UpdateButtons();
}

std::vector<Ref<SceneObject>> PagedScrollView::Pages() const {
  std::vector<Ref<SceneObject>> pages;
  if (!content) return pages;
  for (const Ref<SceneObject>& child : content->Children())
    if (child->ActiveSelf()) pages.push_back(child);
  return pages;
}

void PagedScrollView::GoToPage(int pageIndex, bool animated) {
  if (object->needsLayout) LayoutNow(*object);
  auto pages = Pages();
  if (pages.empty()) return;
  page = std::clamp(pageIndex, 0, int(pages.size()) - 1);
  Vec2 offset = OffsetThatCentres(*pages[page]);
  if (animated) {
    GlideTo(offset);
  } else {
    Stop();
    MoveTo(offset);
  }
  UpdateButtons();
  onPage.Call(page);
}

void PagedScrollView::Turn(int pageDelta) {
  int next = page + pageDelta;
  if (next >= 0 && next < int(Pages().size())) GoToPage(next);
}

// Returns the offset that centres the page in the view.
Vec2 PagedScrollView::OffsetThatCentres(const SceneObject& shownPage) const {
  float middle = shownPage.LocalPosition().x + shownPage.LocalRect().Centre().x - content->LocalRect().Left();
  return {Viewport().Width() / 2 - middle * content->Scale().x, Offset().y};
}

// Stops at the next page in the direction of a flick, or else at the nearest page, but never more than one page away. A
// tap that slid doesn't count as a flick.
void PagedScrollView::OnDragEnded() {
  auto pages = Pages();
  if (pages.empty()) return;
  float flick = !LastDragMayBeTap() && std::abs(Velocity().x) > 200 ? Velocity().x : 0, least = INFINITY;
  int nearest = page;
  for (int i = std::max(0, page - 1); i <= std::min(page + 1, int(pages.size()) - 1); ++i) {
    float way = OffsetThatCentres(*pages[i]).x - Offset().x;
    if (way * flick < 0 || std::abs(way) >= least) continue;
    least = std::abs(way);
    nearest = i;
  }
  if (nearest != page) return GoToPage(nearest);
  GlideTo(OffsetThatCentres(*pages[page]));
}

// Centres the page again, because sizes may have changed.
void PagedScrollView::Rest() {
  auto pages = Pages();
  if (pages.empty()) return;
  page = std::min(page, int(pages.size()) - 1);
  Vec2 offset = OffsetThatCentres(*pages[page]);
  if (Distance(offset, Offset()) > 0.01f) MoveTo(offset);
}

void PagedScrollView::UpdateButtons() {
  if (nextButton) nextButton->SetPressable(page + 1 < int(Pages().size()));
  if (previousButton) previousButton->SetPressable(page > 0);
}
