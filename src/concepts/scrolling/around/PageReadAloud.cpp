// Reads the texts that have come into view, from the top down.
#include <algorithm>

#include "concepts/scrolling/ScrollingConceptManager.h"
#include "core/helpers/ListQueries.h"

void ScrollingConceptManager::ToggleAutoplay() { autoPlaying = !autoPlaying; }

void ScrollingConceptManager::ScheduleTTS() {
  if (!ConceptLoaded) return;
  if (textSpeakers.empty()) textSpeakers = page->GetAllBelow<TextSpeaker>();
  const float readingLine = std::max(toolbox->object->Corners()[1].y, scrollWarning->Corners()[0].y);
  for (const Ref<TextSpeaker>& speaker : textSpeakers) {
    if (!speaker || speaker->played || speaker->object->Position().y <= readingLine) continue;
    if (speaker->AutoPlay() && !std::ranges::count(spokenElements, speaker)) spokenElements.push_back(speaker);
  }
  std::erase_if(spokenElements, [](const Ref<TextSpeaker>& speaker) { return !speaker; });
  // In whole units: two texts side by side are read in the order of the page.
  spokenElements = ListQuery::OrderBy(
      spokenElements, [this](const Ref<TextSpeaker>& speaker) { return -std::round(HeightOnPage(*speaker->object)); });
}

void ScrollingConceptManager::Update() {
  if (ttsAudioSource->IsPlaying()) loadingTTS = false;
  if (!ConceptLoaded || !autoPlaying || !beginTTS || loadingTTS || ttsAudioSource->IsPlaying()) return;
  if (!ttsAudioSource->IsRunning()) return;  // or it would fetch the same clip again and again
  auto next =
      std::ranges::find_if(spokenElements, [](const Ref<TextSpeaker>& speaker) { return speaker && !speaker->played; });
  if (next == spokenElements.end()) return;
  loadingTTS = true;
  (*next)->Play();
}
