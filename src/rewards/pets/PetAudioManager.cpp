#include "rewards/pets/PetAudioManager.h"

#include "core/helpers/StringExtensions.h"
#include "engine/assets/Catalogue.h"

COMPONENT(PetAudioManager)

void PetAudioManager::Awake() {
  accessories.clear();
  for (const Ref<AudioSource>& source : accessoriesList) accessories[FirstToUpper(source->object->name)] = source;
}

Ref<AudioSource> PetAudioManager::PlayRandom(const Sounds& sounds) {
  if (sounds.empty()) return {};
  const int index = Random::Whole(0, int(sounds.size()));
  Ref<AudioSource> source = sounds[size_t(index)];
  source->Play();
  return source;
}

Ref<AudioSource> PetAudioManager::Accessory(const std::string& name) {
  if (name.empty()) return {};
  const std::string key = FirstToUpper(name);
  auto [entry, isNew] = accessories.try_emplace(key);
  if (!isNew) return entry->second;

  const Clip clip = Assets::LoadSound("pets/" + key);
  if (clip) {
    entry->second = SceneObject::Create(key, &*object)->Add<AudioSource>();
    entry->second->clip = clip;
  }
  return entry->second;
}

void PetAudioManager::Play(const std::string& name) {
  if (Ref<AudioSource> source = Accessory(name)) source->Play();
}

void PetAudioManager::Stop(const std::string& name) {
  if (Ref<AudioSource> source = Accessory(name)) source->Stop();
}

void PetAudioManager::StopAccessorySounds() {
  for (auto& [name, source] : accessories)
    if (source) source->Stop();
}
