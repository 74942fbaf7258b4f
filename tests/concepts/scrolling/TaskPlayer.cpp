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

bool ScrollTo(Hand& app, ScrollingConceptManager& page, const SceneObject& target) {
  constexpr float nearEnough = 48, maxDragLength = 600, slack = 2;
  const auto [bottomLeft, topLeft, topRight, bottomRight] = page.viewport->Corners();
  const float topOfToolbox = bottomLeft.y + page.toolbox->Height();
  const float leftOfLayouts = (bottomLeft.x + bottomRight.x - PageMetrics::pageWidth) / 2 - 10;
  const Vec2 finger(leftOfLayouts, (topLeft.y + topOfToolbox) / 2);
  auto middleOfTarget = [&] { return (target.Corners()[0].y + target.Corners()[1].y) / 2; };
  while (Input::IgnoresPressAt(finger)) app.Wait(0.1);  // the page ignores presses just after it has moved by itself

  for (float before = middleOfTarget(); std::abs(finger.y - before) > nearEnough; before = middleOfTarget()) {
    const float distance = std::clamp(finger.y - before, -maxDragLength, maxDragLength);
    app.Press(finger - Vec2(0, distance / 2));
    app.MoveTo(finger + Vec2(0, distance / 2));
    for (int waits = 0; waits < 10 && std::abs(page.scrollView->Velocity().y) > 1; waits++) app.Settle();
    app.Release();
    app.Settle();
    for (int waits = 0; waits < 20 && page.scrollView->Velocity().y != 0; waits++) app.Settle();
    const bool isAtEndOfPage = std::abs(middleOfTarget() - before) < nearEnough / 2;
    if (isAtEndOfPage) break;
  }

  const float lowestVisible = page.toolbox->IsActive() ? topOfToolbox : bottomLeft.y;
  return target.Corners()[0].y >= lowestVisible - slack && target.Corners()[1].y <= topLeft.y + slack;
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
