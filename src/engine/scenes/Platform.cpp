#include "engine/scenes/Platform.h"

#include <optional>
#include <utility>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/objects/Guard.h"
#include "engine/objects/Stage.h"

Event<std::string> Platform::onLinkOpened;
Event<bool> Platform::onPauseChanged, Platform::onFocusChanged;
int64_t Platform::secondsSincePause = 0;
std::string Platform::lastOpenedUrl;

namespace {
std::optional<Platform::Reachability> givenReachability;
bool opensUrls = true;
std::vector<std::string> waitingLinks;
std::vector<bool> waitingPauses, waitingFocus;
}  // namespace

Platform::Reachability Platform::GetReachability() {
  return givenReachability ? *givenReachability : ReadReachability();
}
void Platform::OverrideReachability(Reachability value) { givenReachability = value; }
void Platform::ResetReachability() { givenReachability.reset(); }

bool Platform::OpenUrl(const std::string& url) {
  lastOpenedUrl = url;
  return !opensUrls || OpenUrlInSystem(url);
}
void Platform::SetUrlOpeningEnabled(bool on) { opensUrls = on; }

void Platform::QueueLinkEvent(std::string address) { waitingLinks.push_back(std::move(address)); }
void Platform::QueuePauseEvent(bool paused) { waitingPauses.push_back(paused); }
void Platform::QueueFocusEvent(bool focused) { waitingFocus.push_back(focused); }

static void NotifyPauseHandlers(SceneObject& root, bool paused) {
  for (const Ref<HandlesPause>& handler : root.GetAllInSubtree<HandlesPause>()) {
    auto* component = dynamic_cast<Component*>(handler.Get());  // null if an earlier call has destroyed it
    if (!component || !component->IsActiveAndEnabled()) continue;
    CallAndLogErrors(*component, [&] { handler->OnPauseChanged(paused); });
  }
}

void Platform::DeliverQueuedEvents() {
  for (const std::string& link : std::exchange(waitingLinks, {})) onLinkOpened.Call(link);
  for (bool focused : std::exchange(waitingFocus, {})) onFocusChanged.Call(focused);
  for (bool paused : std::exchange(waitingPauses, {})) {
    NotifyPauseHandlers(Stage::Scene(), paused);
    NotifyPauseHandlers(Stage::Lasting(), paused);
    onPauseChanged.Call(paused);
  }
}

void Platform::Reset() {
  waitingLinks.clear();
  waitingPauses.clear();
  waitingFocus.clear();
  onLinkOpened.RemoveAllListeners();
  onPauseChanged.RemoveAllListeners();
  onFocusChanged.RemoveAllListeners();
}
