// Reads a paged lesson aloud. A key is the file name of a sentence's clip, or "@" and the path of a packaged sound.
#include <algorithm>

#include "concepts/AutoRead.h"
#include "concepts/ConceptAudio.h"
#include "concepts/paged/PagedConceptManager.h"
#include "concepts/paged/TagLists.h"
#include "concepts/paged/elements/ConceptElement.h"
#include "core/Util.h"
#include "core/helpers/ListQueries.h"
#include "engine/values/culture/Culture.h"

std::vector<std::string> PagedConceptManager::GetAudioKeys(const std::string& spokenText) const {
  std::vector<std::string> keys;
  for (const std::string& part : ConceptAudio::ProcessValue(spokenText)) {
    if (part.starts_with('@')) keys.push_back(part);
    else if (const auto key = ConceptAudio::GetKey(part, conceptCountry)) keys.push_back(*key + ".mp3");
  }
  return keys;
}

// Returns the elements that a page reads aloud by itself, in order.
static std::vector<Ref<ConceptElement>> TextsInReadingOrder(std::vector<Ref<ConceptElement>> elements) {
  using enum ConceptElement::Kind;
  std::erase_if(elements, [](const auto& element) { return element->type != Text && element->type != Fraction; });
  return ListQuery::OrderBy(elements, [](const Ref<ConceptElement>& element) { return element->orderOnPage; });
}

// Returns the clips in the order in which they're needed: for each page, first the speech that's read automatically,
// then what the child can play with a tap.
std::vector<std::string> PagedConceptManager::AudioKeysInLoadOrder() const {
  std::vector<std::string> keys;
  auto add = [&](const std::vector<std::string>& more) { keys.insert(keys.end(), more.begin(), more.end()); };
  auto addSpeechOfEvents = [&](const std::string& tag) {
    for (const CEStructures::CEEvent& event : events)
      if (paged::HaveCommonTag(event.eventTag, tag)) add(event.spokenTextKeys);
  };

  for (const Page& page : pages) {
    const auto elements = page.object->GetAllInSubtree<ConceptElement>(true);
    for (const Ref<ConceptElement>& element : TextsInReadingOrder(elements)) add(element->AudioKeys());
    for (const Ref<ConceptElement>& element : elements) {
      add(element->AudioKeys());
      addSpeechOfEvents(element->eventTag);
      addSpeechOfEvents(element->rightEventTag);
      addSpeechOfEvents(element->wrongEventTag);
    }
  }
  return keys;
}

Clip PagedConceptManager::FindClip(const std::string& key) const {
  const auto found = std::ranges::find(*allAudio, key, &Clip::name);
  return found == allAudio->end() ? Clip() : *found;
}

Task<void> PagedConceptManager::LoadAudio(std::vector<std::string> keys, ConnectionTracker connection) {
  auto isPackagedSound = [](const std::string& key) { return key.starts_with('@'); };
  for (const std::string& key : keys) {
    if (isPackagedSound(key) && !FindClip(key)) AddPackagedSound(key);
  }
  std::erase_if(keys, isPackagedSound);
  return LocalContent::LoadSpeechInto(allAudio, std::move(keys), Constants::TTSConceptBucket(), connection);
}

// "@Audio/Clap" is the clip "CEA/clap".
void PagedConceptManager::AddPackagedSound(const std::string& key) {
  const std::string path = Culture::Invariant().Lower(Chars::ReplaceAll(key, "@Audio/", ""));
  Clip sound = Util::LoadAudioClip("CEA/" + path);
  sound.name = key;
  if (sound) allAudio->push_back(sound);
}

// Loads the clips one after another. `triedCount` counts those that have loaded or failed.
Task<void> PagedConceptManager::LoadAudioSequentially(std::vector<std::string> keys,
                                                      std::shared_ptr<size_t> triedCount) {
  const ConnectionTracker connection;
  for (const std::string& key : keys) {
    co_await LoadAudio({key}, connection);
    ++*triedCount;
  }
}

void PagedConceptManager::PlayTTS(std::vector<std::string> keys) {
  StopTTS();
  if (object->IsActive() && !keys.empty()) audioRoutine = PlayAudio(std::move(keys));
}

Routine PagedConceptManager::PlayAudio(std::vector<std::string> keys) {
  co_await Seconds(0.2);
  const auto tried = std::make_shared<size_t>(0);
  LoadAudioSequentially(keys, tried);  // separately, as the rest of the lesson may still be loading
  for (size_t i = 0; i < keys.size(); ++i) {
    co_await Until([&] { return FindClip(keys[i]) || *tried > i; });  // the clip has loaded, or failed to
    co_await Seconds(0.1);
    tts->clip = FindClip(keys[i]);
    if (tts->clip) tts->Play();
    co_await tts->Finished();
  }
}

void PagedConceptManager::StopTTS() {
  audioRoutine.Stop();
  if (tts) tts->Stop();
}

void PagedConceptManager::OnDisable() {
  StopTTS();
  if (pickerModal) pickerModal->Hide();
}

void PagedConceptManager::PlayCurrentPageTTS() {
  std::vector<std::string> keys;
  for (const Ref<ConceptElement>& element : TextsInReadingOrder(CurrentPageElements()))
    if (element->IsVisible()) std::ranges::copy(element->AudioKeys(), std::back_inserter(keys));
  PlayTTS(keys);
}

void PagedConceptManager::PlayCurrentPageTTSIfAutomatic() {
  const bool isLive = canvas->Opacity() > 0;
  if (isLive && !isComprehension && IsAutoReadOn()) PlayCurrentPageTTS();
}
