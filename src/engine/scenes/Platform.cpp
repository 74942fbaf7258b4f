#include "engine/scenes/Platform.h"

#include <utility>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/objects/Guard.h"
#include "engine/objects/Stage.h"

Event<std::string> Platform::linkOpened;
Event<bool> Platform::pauseChanged, Platform::focusChanged;
int64_t Platform::secondsSincePause = 0;

namespace {
std::vector<std::string> waitingLinks;
std::vector<bool> waitingPauses, waitingFocus;
}  // namespace

void Platform::ReportLink(std::string address) { waitingLinks.push_back(std::move(address)); }
void Platform::ReportPause(bool paused) { waitingPauses.push_back(paused); }
void Platform::ReportFocus(bool focused) { waitingFocus.push_back(focused); }

static void TellComponents(SceneObject& root, bool paused) {
  for (const Ref<HearsPause>& hearer : root.GetAllBelow<HearsPause>())
    if (auto* component = dynamic_cast<Component*>(hearer.Get()); component && component->IsRunning())
      Guarded(*component, [&] { hearer->OnPause(paused); });
}

void Platform::DeliverEvents() {
  for (const std::string& link : std::exchange(waitingLinks, {})) linkOpened.Call(link);
  for (bool focused : std::exchange(waitingFocus, {})) focusChanged.Call(focused);
  for (bool paused : std::exchange(waitingPauses, {})) {
    TellComponents(Stage::Scene(), paused);
    TellComponents(Stage::Lasting(), paused);
    pauseChanged.Call(paused);
  }
}

void Platform::Reset() {
  waitingLinks.clear();
  waitingPauses.clear();
  waitingFocus.clear();
  linkOpened.RemoveAll();
  pauseChanged.RemoveAll();
  focusChanged.RemoveAll();
}
