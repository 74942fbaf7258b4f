// The sounds of the pet's room.
#pragma once

#include <map>

#include "engine/audio/AudioSource.h"
#include "engine/values/Random.h"

class PetAudioManager : public Component {
 public:
  using Sounds = std::vector<Ref<AudioSource>>;
  Ref<AudioSource> purchaseSuccessful, menuClick, menuPop, popupNotification;
  Sounds openBox, closeBox, partAttatching, dropPart, spray;
  Sounds accessoriesList;  // only those that need special settings; the others are created when they're first used

  void Awake() override;
  Ref<AudioSource> PlayRandom(const Sounds& sounds);
  // Returns the sound "pets/Apple" for "apple", for example. Returns null if the name is empty or unknown.
  Ref<AudioSource> Accessory(const std::string& name);
  void Play(const std::string& name);
  void Stop(const std::string& name);
  void StopAccessorySounds();

  FIELDS(purchaseSuccessful, menuClick, menuPop, popupNotification, openBox, closeBox, partAttatching, dropPart, spray,
         accessoriesList)

 private:
  std::map<std::string, Ref<AudioSource>> accessories;
};
