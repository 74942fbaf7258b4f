#include <algorithm>

#include "engine/objects/Ref.h"

namespace {
uint64_t activitiesStarted = 0;  // numbers the activities, so that those of several hosts can be put in order
}

EngineObject::EngineObject(const EngineObject& original) : life(original.life->copy) {
  if (!life) throw std::logic_error("a component can only be copied with its object: use Duplicate");
}

EngineObject::~EngineObject() {
  life->alive = false;
  life->Release();
}

void HostedActivity::Join(EngineObject& newHost) {
  LeaveHost();
  host = &newHost;
  number = ++activitiesStarted;
  older = newHost.newestActivity;
  if (older) older->newer = this;
  newHost.newestActivity = this;
}

void HostedActivity::LeaveHost() {
  if (!host) return;
  if (newer) newer->older = older;
  else host->newestActivity = older;
  if (older) older->newer = newer;
  host = nullptr;
  newer = older = nullptr;
}

// Looks for the newest activity again each time, because ending one can end others. Most hosts have no activities, and
// are left out to save time.
void EndHostedActivities(std::vector<EngineObject*> hosts) {
  std::erase_if(hosts, [](EngineObject* host) { return !host->newestActivity; });
  while (true) {
    HostedActivity* newest = nullptr;
    for (EngineObject* host : hosts) {
      HostedActivity* candidate = host->newestActivity;
      if (candidate && (!newest || candidate->number > newest->number)) newest = candidate;
    }
    if (!newest) return;
    newest->LeaveHost();
    newest->OnHostDestroyed();
  }
}

void NotifyActivitiesOfHiddenHosts(const std::vector<EngineObject*>& hosts) {
  for (EngineObject* host : hosts)
    ForEachHostedActivity(*host, [](HostedActivity& activity) { activity.OnHostHidden(); });
}

// Starts from the newest activity again each time, because `visit` may have ended the one it would go on from.
void ForEachHostedActivity(EngineObject& host, const std::function<void(HostedActivity&)>& visit) {
  uint64_t limit = activitiesStarted + 1;  // only activities with lower numbers are still to be visited
  while (true) {
    HostedActivity* next = host.newestActivity;
    while (next && next->number >= limit) next = next->older;
    if (!next) return;
    limit = next->number;
    visit(*next);
  }
}
