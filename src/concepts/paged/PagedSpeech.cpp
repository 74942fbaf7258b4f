// Reads a paged lesson aloud. A key is the file name of a sentence's clip, or "@" and the path of a packaged sound.
#include <algorithm>

#include "concepts/ConceptAudio.h"
#include "concepts/paged/PagedConceptManager.h"
#include "concepts/paged/TagLists.h"
#include "concepts/paged/elements/ConceptElement.h"
#include "core/Util.h"
#include "core/helpers/ListQueries.h"
#include "engine/values/culture/Culture.h"
#include "state/document/CurrentStateManager.h"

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
  for (const Page& page : pages) {
    const auto elements = page.object->GetAllInSubtree<ConceptElement>(true);
    for (const Ref<ConceptElement>& element : TextsInReadingOrder(elements)) add(element->AudioKeys());
    for (const Ref<ConceptElement>& element : elements) {
      add(element->AudioKeys());
      for (const std::string& tag : {element->eventTag, element->rightEventTag, element->wrongEventTag})
        for (const CEStructures::CEEvent& event : events)
          if (paged::HaveCommonTag(event.eventTag, tag)) add(event.spokenTextKeys);
    }
  }
  return keys;
}

Clip PagedConceptManager::FindClip(const std::string& key) const {
  const auto found = std::ranges::find(*allAudio, key, &Clip::name);
  return found == allAudio->end() ? Clip() : *found;
}

Task<void> PagedConceptManager::LoadAudio(std::vector<std::string> keys, ConnectionTracker connection) {
  for (const std::string& key : keys) {
    if (!key.starts_with('@') || FindClip(key)) continue;
    Clip sound = Util::LoadAudioClip("CEA/" + Culture::Invariant().Lower(Chars::ReplaceAll(key, "@Audio/", "")));
    sound.name = key;
    if (sound) allAudio->push_back(sound);
  }
  std::erase_if(keys, [](const std::string& key) { return key.starts_with('@'); });
  return LocalContent::LoadSpeechInto(allAudio, std::move(keys), Constants::TTSConceptBucket(), connection);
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
    co_await Until([&] { return FindClip(keys[i]) || *tried > i; });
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
  const auto chosen = CurrentStateManager::GetJsonPropertyAs<std::optional<bool>>(StateKeys::autoRead);
  const bool isLive = canvas->Opacity() > 0;
  if (isLive && !isComprehension && chosen.value_or(CurrentStateManager::GetActualAge() < 9)) PlayCurrentPageTTS();
}
