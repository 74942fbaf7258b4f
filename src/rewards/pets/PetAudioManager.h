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
  Sounds accessoriesList;  // those that need settings of their own; any other is made when it is first asked for

  void Awake() override;
  Ref<AudioSource> PlayOneOf(const Sounds& sounds);
  // "apple" is the sound pets/Apple. None for an empty or unknown name.
  Ref<AudioSource> Accessory(const std::string& name);
  void Play(const std::string& name);
  void Stop(const std::string& name);
  void StopAccessories();

  FIELDS(purchaseSuccessful, menuClick, menuPop, popupNotification, openBox, closeBox, partAttatching, dropPart, spray,
         accessoriesList)

 private:
  std::map<std::string, Ref<AudioSource>> accessories;
};
