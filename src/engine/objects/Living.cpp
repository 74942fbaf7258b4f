#include <algorithm>

#include "engine/objects/Ref.h"

namespace {
uint64_t companionsMade = 0;
}

Living::Living(const Living& original) : life(original.life->copy) {
  if (!life) throw std::logic_error("a component can only be copied with its object: use Duplicate");
}

Living::~Living() {
  life->alive = false;
  life->Release();
}

void Companion::Join(Living& newHost) {
  Leave();
  host = &newHost;
  number = ++companionsMade;
  older = newHost.newestCompanion;
  if (older) older->newer = this;
  newHost.newestCompanion = this;
}

void Companion::Leave() {
  if (!host) return;
  if (newer) newer->older = older;
  else host->newestCompanion = older;
  if (older) older->newer = newer;
  host = nullptr;
  newer = older = nullptr;
}

// Looks for the newest companion again each time, because ending one can end others.
void EndCompanions(std::vector<Living*> hosts) {
  std::erase_if(hosts, [](Living* host) { return !host->newestCompanion; });
  while (true) {
    Companion* newest = nullptr;
    for (Living* host : hosts) {
      Companion* candidate = host->newestCompanion;
      if (candidate && (!newest || candidate->number > newest->number)) newest = candidate;
    }
    if (!newest) return;
    newest->Leave();
    newest->HostEnds();
  }
}

void HideCompanions(const std::vector<Living*>& hosts) {
  for (Living* host : hosts) ForEachCompanion(*host, [](Companion& companion) { companion.HostHides(); });
}

void ForEachCompanion(Living& host, const std::function<void(Companion&)>& visit) {
  uint64_t last = companionsMade + 1;
  while (true) {
    Companion* next = host.newestCompanion;
    while (next && next->number >= last) next = next->older;
    if (!next) return;
    last = next->number;
    visit(*next);
  }
}
