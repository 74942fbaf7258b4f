#include "flow/menu/PageTimeReport.h"

#include "engine/ui/View.h"
#include "network/AnalyticsManager.h"
#include "state/progress/Days.h"

COMPONENT(PageTimeReport)

void PageTimeReport::Awake() {
  object->Get<View>()->onVisibility.Add(this, [this](float visibility) { HandleVisibilityChanged(visibility); });
}

void PageTimeReport::HandleVisibilityChanged(float visibility) {
  const int64_t now = Days::Now();
  if (visibility == 1) unixTimeOnPageOpen = now;
  if (visibility > 0 || !unixTimeOnPageOpen) return;
  AnalyticsManager::LogTimeSpentOnPage(pageName, now - *unixTimeOnPageOpen);
  unixTimeOnPageOpen.reset();
}
