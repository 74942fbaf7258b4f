#include "engine/ui/PagedScrollView.h"

#include <algorithm>
#include <cmath>

#include "engine/objects/Layouts.h"
#include "engine/ui/Layout.h"
#include "engine/values/Clock.h"

COMPONENT(PagedScrollView)
ELEMENT(pages, "PagedScrollView", "Mask", "Graphic")

void PagedScrollView::Awake() {
  ScrollView::Awake();
  page = 0;
  auto turnToNext = [this] {
    if (IsActiveAndEnabled()) Next();
  };
  auto turnToPrevious = [this] {
    if (IsActiveAndEnabled()) Previous();
  };
  if (nextButton) nextButton->onClick.Add(this, turnToNext);
  if (previousButton) previousButton->onClick.Add(this, turnToPrevious);
  UpdateButtons(int(Pages().size()));
}

std::vector<Ref<SceneObject>> PagedScrollView::Pages() const {
  std::vector<Ref<SceneObject>> pages;
  if (!content) return pages;
  for (const Ref<SceneObject>& child : content->Children())
    if (child->ActiveSelf()) pages.push_back(child);
  return pages;
}

void PagedScrollView::GoToPage(int pageIndex, bool animated) {
  if (object->needsLayout) LayoutNow(*object);  // the pages may not be in their places yet
  const auto pages = Pages();
  if (pages.empty()) return;

  page = std::clamp(pageIndex, 0, int(pages.size()) - 1);
  const Vec2 offset = OffsetThatCentres(*pages[page]);
  if (animated) {
    GlideTo(offset);
  } else {
    Stop();
    MoveTo(offset);
  }
  UpdateButtons(int(pages.size()));
  onPage.Call(page);
}

void PagedScrollView::Turn(int pageDelta) {
  const int newPage = page + pageDelta;
  const bool exists = newPage >= 0 && newPage < int(Pages().size());
  if (exists) GoToPage(newPage);
}

// Returns the offset that centres the page in the view.
Vec2 PagedScrollView::OffsetThatCentres(const SceneObject& shownPage) const {
  const float centreInContent =
      shownPage.LocalPosition().x + shownPage.LocalRect().Centre().x - content->LocalRect().Left();
  return {Viewport().Width() / 2 - centreInContent * content->Scale().x, Offset().y};
}

void PagedScrollView::OnDragEnded() {
  const auto pages = Pages();
  if (pages.empty()) return;
  const int pageBefore = page;
  page = std::min(page, int(pages.size()) - 1);  // pages may have disappeared during the drag

  const int newPage = PageToStopAt();
  if (newPage != pageBefore) return GoToPage(newPage);
  GlideTo(OffsetThatCentres(*pages[page]));
}

// Returns the next page in the direction of a flick, or else the nearest page, but never one that is more than one page
// away. A tap that slid doesn't count as a flick.
int PagedScrollView::PageToStopAt() const {
  const auto pages = Pages();
  constexpr float minFlickSpeed = 200;  // canvas units per second
  const float speed = Velocity().x;
  const bool isFlick = !LastDragMayBeTap() && std::abs(speed) > minFlickSpeed;
  const int firstCandidate = std::max(0, page - 1);
  const int lastCandidate = std::min(page + 1, int(pages.size()) - 1);
  int nearest = page;
  float shortestDistance = INFINITY;
  for (int i = firstCandidate; i <= lastCandidate; ++i) {
    const float movement = OffsetThatCentres(*pages[i]).x - Offset().x;
    const bool isAgainstFlick = isFlick && movement * speed < 0;
    if (isAgainstFlick || std::abs(movement) >= shortestDistance) continue;
    shortestDistance = std::abs(movement);
    nearest = i;
  }
  return nearest;
}

// Turns a single page until the wheel rests, because a swipe on a touchpad goes on after the finger has lifted.
void PagedScrollView::OnWheelTurned(Vec2 notches) {
  constexpr double minRest = 0.2;         // in seconds
  constexpr float notchesPerPage = 0.5f;  // a finger that rests on a touchpad sends smaller movements
  const bool hasRested = Clock::Now() - wheel.lastTurn > minRest;
  if (hasRested) wheel = {};
  wheel.lastTurn = Clock::Now();
  wheel.notches += notches.x;

  const bool turnsPage = !wheel.hasTurnedPage && std::abs(wheel.notches) >= notchesPerPage;
  if (!turnsPage) return;
  wheel.hasTurnedPage = true;
  Turn(wheel.notches > 0 ? 1 : -1);
}

// Pages may have appeared or disappeared, or changed their size.
void PagedScrollView::Rest() {
  const auto pages = Pages();
  if (pages.empty()) return;

  const int lastPage = int(pages.size()) - 1;
  if (page > lastPage) return GoToPage(lastPage, /*animated=*/false);
  UpdateButtons(int(pages.size()));
  const Vec2 offset = OffsetThatCentres(*pages[page]);
  const bool isOffCentre = Distance(offset, Offset()) > 0.01f;
  if (isOffCentre) MoveTo(offset);
}

void PagedScrollView::UpdateButtons(int pageCount) {
  if (nextButton) nextButton->SetPressable(page + 1 < pageCount);
  if (previousButton) previousButton->SetPressable(page > 0);
}
