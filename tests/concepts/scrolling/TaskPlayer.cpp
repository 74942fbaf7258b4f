#include "concepts/scrolling/TaskPlayer.h"

#include <algorithm>
#include <map>

static auto& TaskPlayers() {
  static std::map<std::string, TaskPlayer::Maker> makers;
  return makers;
}

bool TaskPlayer::Add(const std::vector<std::string>& types, Maker make) {
  for (const std::string& type : types) TaskPlayers()[type] = make;
  return true;
}

std::unique_ptr<TaskPlayer> TaskPlayer::Of(const std::string& type) {
  return TaskPlayers().contains(type) ? TaskPlayers()[type]() : nullptr;
}

void TaskPlayer::Tap(const Hand::Target& target) {
  app->Tap(target);
  if (tapsTwice) {
    app->Wait(0.2);
    app->TapAt(Input::PointerPosition());
  }
  app->Settle();
  for (int waits = 0; waits < 10 && page->IsAutoScrolling(); waits++) app->Settle();
}

// Drags the page by this distance. The middle of the drag is at `centre`.
static void DragPage(Hand& app, const ScrollView& view, Vec2 centre, float distance) {
  app.Press(centre - Vec2(0, distance / 2));
  app.MoveTo(centre + Vec2(0, distance / 2));
  // Only let go once the page has stopped following the finger, or it would slide on.
  for (int waits = 0; waits < 10 && std::abs(view.Velocity().y) > 1; waits++) app.Settle();
  app.Release();
  app.Settle();
  for (int waits = 0; waits < 20 && view.Velocity().y != 0; waits++) app.Settle();
}

bool ScrollTo(Hand& app, ScrollingConceptManager& page, const SceneObject& target) {
  const Rect view = page.viewport->CanvasBounds();
  const float topOfToolbox = view.Bottom() + page.toolbox->Height();
  const float leftOfLayouts = view.Centre().x - PageMetrics::pageWidth / 2;
  const Vec2 finger(leftOfLayouts - 10, (view.Top() + topOfToolbox) / 2);
  while (Input::IgnoresPressAt(finger)) app.Wait(0.1);  // the page ignores presses just after it has moved by itself

  constexpr float nearEnough = 48, maxDragLength = 600;
  float distance = finger.y - target.CanvasBounds().Centre().y;
  while (std::abs(distance) > nearEnough) {
    DragPage(app, *page.scrollView, finger, std::clamp(distance, -maxDragLength, maxDragLength));
    const float newDistance = finger.y - target.CanvasBounds().Centre().y;
    const bool isAtEndOfPage = std::abs(newDistance - distance) < nearEnough / 2;
    if (isAtEndOfPage) break;
    distance = newDistance;
  }

  constexpr float slack = 2;
  const Rect bounds = target.CanvasBounds();
  const float lowestVisible = page.toolbox->IsActive() ? topOfToolbox : view.Bottom();
  return bounds.Bottom() >= lowestVisible - slack && bounds.Top() <= view.Top() + slack;
}

Ref<ScrollingConceptManager> WaitForLesson(Hand& app) {
  Ref<ScrollingConceptManager> page = ConceptConstants::ConceptManager();
  for (int waits = 0; waits < 400 && page && !page->ConceptLoaded; waits++) app.Settle();
  if (!page || !page->ConceptLoaded) return {};
  app.Settle();
  if (page->conceptTitleModal->object->IsActive()) {
    app.Tap(page->conceptTitleModal->primaryButton);
    app.Settle();
  }
  return page;
}
