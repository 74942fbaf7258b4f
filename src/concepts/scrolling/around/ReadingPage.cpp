#include "concepts/scrolling/around/ReadingPage.h"

#include <algorithm>
#include <cmath>

#include "concepts/AutoRead.h"
#include "core/helpers/ListQueries.h"

COMPONENT(ReadingPage)

void ReadingPage::Start() {
  autoPlaying = IsAutoReadOn();
  readAloudSwitch->SetOn(autoPlaying);
}

void ReadingPage::ToggleAutoplay() { autoPlaying = !autoPlaying; }

void ReadingPage::ResetSpeech() {
  ttsAudioSource->Stop();
  beginTTS = false;
  loadingTTS = false;
  textSpeakers.clear();
  spokenElements.clear();
}

// Adds the texts that have come into view to those that will be read. They stay there if the child scrolls on.
void ReadingPage::ScheduleTTS() {
  if (textSpeakers.empty()) textSpeakers = page->GetAllInSubtree<TextSpeaker>();
  const float lowestVisibleY = LowestVisibleY();
  for (const Ref<TextSpeaker>& speaker : textSpeakers) {
    const bool isDue = speaker && !speaker->played && speaker->object->Position().y > lowestVisibleY;
    if (!isDue || !speaker->AutoPlay()) continue;
    const bool isScheduled = std::ranges::count(spokenElements, speaker) > 0;
    if (!isScheduled) spokenElements.push_back(speaker);
  }

  std::erase_if(spokenElements, [](const Ref<TextSpeaker>& speaker) { return !speaker; });
  // The heights are rounded, so that elements next to each other are read in the order of the page.
  spokenElements = ListQuery::OrderBy(spokenElements, [this](const Ref<TextSpeaker>& speaker) {
    return -std::round(speaker->object->ConvertPointTo(*page, {}).y);
  });
}

void ReadingPage::StopReading() {
  ++speechStops;
  ttsAudioSource->Stop();
  if (!beginTTS) return;  // the lesson hasn't begun, so its first texts still have to be read
  for (const Ref<TextSpeaker>& speaker : spokenElements) {
    if (speaker) speaker->played = true;
  }
}

// Starts to read the next text once the last one has been read.
void ReadingPage::Update() {
  const bool isReading = ttsAudioSource->IsPlaying();
  if (isReading) loadingTTS = false;
  if (!autoPlaying || !beginTTS || loadingTTS || isReading) return;
  // A disabled source never plays, so the page would load the same clip again and again.
  if (!ttsAudioSource->IsActiveAndEnabled()) return;

  auto isUnread = [](const Ref<TextSpeaker>& speaker) { return speaker && !speaker->played; };
  const auto next = std::ranges::find_if(spokenElements, isUnread);
  if (next == spokenElements.end()) return;
  loadingTTS = true;
  (*next)->Play();
}
