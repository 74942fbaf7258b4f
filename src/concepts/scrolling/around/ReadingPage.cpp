#include "concepts/scrolling/around/ReadingPage.h"

#include <algorithm>
#include <cmath>

#include "core/helpers/ListQueries.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(ReadingPage)

void ReadingPage::Start() {
  constexpr int readsByItselfFrom = 9;  // the child's age in years
  autoPlaying = CurrentStateManager::GetJsonProperty(StateKeys::autoRead.AsStored())
                    .As(CurrentStateManager::GetActualAge() < readsByItselfFrom);
  readAloudSwitch->SetOn(autoPlaying);
}

void ReadingPage::ToggleAutoplay() { autoPlaying = !autoPlaying; }

void ReadingPage::ResetSpeech() {
  ttsAudioSource->Stop();
  beginTTS = loadingTTS = false;
  textSpeakers.clear();
  spokenElements.clear();
}

void ReadingPage::ScheduleTTS() {
  if (textSpeakers.empty()) textSpeakers = page->GetAllInSubtree<TextSpeaker>();
  const float readingLine = LowestVisibleY();
  for (const Ref<TextSpeaker>& speaker : textSpeakers) {
    if (!speaker || speaker->played || speaker->object->Position().y <= readingLine) continue;
    if (speaker->AutoPlay() && !std::ranges::count(spokenElements, speaker)) spokenElements.push_back(speaker);
  }
  std::erase_if(spokenElements, [](const Ref<TextSpeaker>& speaker) { return !speaker; });
  // The heights are rounded, so that elements next to each other are read in the order of the page.
  spokenElements = ListQuery::OrderBy(spokenElements, [this](const Ref<TextSpeaker>& speaker) {
    return -std::round(speaker->object->ConvertPointTo(*page, {}).y);
  });
}

void ReadingPage::Update() {
  if (ttsAudioSource->IsPlaying()) loadingTTS = false;
  if (!autoPlaying || !beginTTS || loadingTTS || ttsAudioSource->IsPlaying()) return;
  // A disabled source never plays, so the page would load the same clip again and again.
  if (!ttsAudioSource->IsActiveAndEnabled()) return;
  auto next =
      std::ranges::find_if(spokenElements, [](const Ref<TextSpeaker>& speaker) { return speaker && !speaker->played; });
  if (next == spokenElements.end()) return;
  loadingTTS = true;
  (*next)->Play();
}
