// The sounds and the effects of the wizard's room.
#pragma once

#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/tasks/Task.h"

namespace WizardNamespace {

class WizardAudioManager : public Component {
 public:
  std::vector<Ref<AudioSource>> glassChinks, potionEffects;  // potionEffects: same order as `successfulEffects`
  Ref<SceneObject> transformations;                          // has a child for each wizard, named after its key
  Ref<AudioSource> newPotionCreated, purchaseSuccessful, menuPop, menuClick, mixingSuccess, openScroll, closeScroll;
  Ref<AudioSource> popupNotification, popupError, splash;

  FIELDS(glassChinks, potionEffects, transformations, newPotionCreated, purchaseSuccessful, menuPop, menuClick,
         mixingSuccess, openScroll, closeScroll, popupNotification, popupError, splash)
};

// Contains the templates for all effects, which are hidden.
class ParticleManager : public Component {
 public:
  Ref<SceneObject> newPotionEffect, potionSplash, bubblingCauldron, bubbling;
  std::vector<Ref<SceneObject>> successfulEffects;
  Ref<SceneObject> transformations;  // has a child for each wizard, named after its key

  static Ref<SceneObject> Copy(const SceneObject& particleEffect, SceneObject& position);
  // Makes a copy that emits for `waitTime` seconds. The offset is in world units.
  Routine CreateParticleEffect(Ref<SceneObject> particleEffect, Ref<SceneObject> position, float waitTime,
                               Ref<SceneObject> parent = {}, Vec2 offset = {});

  FIELDS(newPotionEffect, potionSplash, bubblingCauldron, bubbling, successfulEffects, transformations)
};

}  // namespace WizardNamespace

using WizardNamespace::ParticleManager, WizardNamespace::WizardAudioManager;
