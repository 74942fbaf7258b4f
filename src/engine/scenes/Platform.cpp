#include "engine/scenes/Platform.h"

#include <utility>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/objects/Guard.h"
#include "engine/objects/Stage.h"

Event<std::string> Platform::onLinkOpened;
Event<bool> Platform::onPauseChanged, Platform::onFocusChanged;
int64_t Platform::secondsSincePause = 0;

namespace {
std::vector<std::string> waitingLinks;
std::vector<bool> waitingPauses, waitingFocus;
}  // namespace

void Platform::ReportLink(std::string address) { waitingLinks.push_back(std::move(address)); }
void Platform::ReportPause(bool paused) { waitingPauses.push_back(paused); }
void Platform::ReportFocus(bool focused) { waitingFocus.push_back(focused); }

static void NotifyComponents(SceneObject& root, bool paused) {
  for (const Ref<HandlesPause>& hearer : root.GetAllInSubtree<HandlesPause>())
    if (auto* component = dynamic_cast<Component*>(hearer.Get()); component && component->IsActiveAndEnabled())
      CallAndLogErrors(*component, [&] { hearer->OnPause(paused); });
}

void Platform::DeliverEvents() {
  for (const std::string& link : std::exchange(waitingLinks, {})) onLinkOpened.Call(link);
  for (bool focused : std::exchange(waitingFocus, {})) onFocusChanged.Call(focused);
  for (bool paused : std::exchange(waitingPauses, {})) {
    NotifyComponents(Stage::Scene(), paused);
    NotifyComponents(Stage::Lasting(), paused);
    onPauseChanged.Call(paused);
  }
}

void Platform::Reset() {
  waitingLinks.clear();
  waitingPauses.clear();
  waitingFocus.clear();
  onLinkOpened.RemoveAll();
  onPauseChanged.RemoveAll();
  onFocusChanged.RemoveAll();
}
