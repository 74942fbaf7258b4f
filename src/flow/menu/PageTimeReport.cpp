#include "flow/menu/PageTimeReport.h"

#include "core/Util.h"
#include "engine/ui/View.h"
#include "network/AnalyticsManager.h"

COMPONENT(PageTimeReport)

void PageTimeReport::Awake() {
  object->Get<View>()->onVisibility.Add(this, [this](float visibility) { HandleVisibilityChanged(visibility); });
}

void PageTimeReport::HandleVisibilityChanged(float visibility) {
  const int64_t now = Util::DateTimeToUnixTimestamp(Util::TimeNow());
  if (visibility == 1) unixTimeOnPageOpen = now;
  if (visibility > 0 || !unixTimeOnPageOpen) return;
  AnalyticsManager::LogTimeSpentOnPage(pageName, now - *unixTimeOnPageOpen);
  unixTimeOnPageOpen.reset();
}
