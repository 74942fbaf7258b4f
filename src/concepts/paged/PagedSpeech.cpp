// Reading a paged lesson aloud. A key is the file of a sentence's clip, or "@" with the path of a packaged sound.
#include <map>

#include "concepts/ConceptAudio.h"
#include "concepts/paged/PagedConceptManager.h"
#include "concepts/paged/elements/ConceptElement.h"
#include "core/Util.h"
#include "engine/values/culture/Culture.h"
#include "state/document/CurrentStateManager.h"

std::vector<std::string> PagedConceptManager::AddAudioKeys(const std::string& spokenText) {
  std::vector<std::string> keys;
  for (const std::string& part : ConceptAudio::ProcessValue(spokenText)) {
    if (part.starts_with('@')) keys.push_back(part);
    else if (const auto key = ConceptAudio::GetKey(part, conceptCountry)) keys.push_back(*key + ".mp3");
  }
  for (const std::string& key : keys)
    if (!std::ranges::count(audioKeys, key)) audioKeys.push_back(key);
  return keys;
}

Clip PagedConceptManager::FindClip(const std::string& key) const {
  const auto found = std::ranges::find(allAudio, key, &Clip::name);
  return found == allAudio.end() ? Clip() : *found;
}

Task<void> PagedConceptManager::LoadAudio() {
  std::vector<std::string> sentences;
  for (const std::string& key : audioKeys) {
    if (FindClip(key)) continue;
    if (!key.starts_with('@')) {
      sentences.push_back(key);
    } else if (Clip sound =
                   Util::LoadAudioClip("CEA/" + Culture::Neutral().Lower(Chars::ReplaceAll(key, "@Audio/", "")))) {
      sound.name = key;
      allAudio.push_back(sound);
    }
  }
  for (const Clip& clip : co_await Util::LoadAudioFromS3ToList(sentences, Constants::TTSConceptBucket()))
    allAudio.push_back(clip);
}

void PagedConceptManager::PlayTTS(std::vector<std::string> keys) {
  StopTTS();
  if (object->IsActive() && !keys.empty()) audioRoutine = PlayAudio(std::move(keys));
}

Routine PagedConceptManager::PlayAudio(std::vector<std::string> keys) {
  co_await Seconds(0.2);
  co_await speechLoad;
  for (const std::string& key : keys) {
    co_await Seconds(0.1);
    tts->clip = FindClip(key);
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
  using enum ConceptElement::Kind;
  std::multimap<int, Ref<ConceptElement>> inOrder;
  for (const Ref<ConceptElement>& element : ElementsOfPage())
    if ((element->type == Text || element->type == Fraction) && element->IsVisible())
      inOrder.emplace(element->orderOnPage, element);
  std::vector<std::string> keys;
  for (const auto& [order, element] : inOrder) std::ranges::copy(element->AudioKeys(), std::back_inserter(keys));
  PlayTTS(keys);
}

void PagedConceptManager::PlayCurrentPageTTSIfAutomatic() {
  const auto chosen = CurrentStateManager::GetJsonPropertyAs<std::optional<bool>>(StateKeys::autoRead);
  const bool isLive = canvas->Opacity() > 0;
  if (isLive && !isComprehension && chosen.value_or(CurrentStateManager::GetActualAge() < 9)) PlayCurrentPageTTS();
}
