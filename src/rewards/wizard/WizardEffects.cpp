#include "rewards/wizard/WizardEffects.h"

#include "engine/animation/Emitter.h"

COMPONENT(WizardAudioManager)
COMPONENT(ParticleManager)

Ref<SceneObject> ParticleManager::Copy(const SceneObject& particleEffect, SceneObject& position) {
  Ref<SceneObject> copy = Duplicate(particleEffect, &position);
  copy->SetPosition(position.Position());
  return copy;
}

Routine ParticleManager::CreateParticleEffect(Ref<SceneObject> particleEffect, Ref<SceneObject> position,
                                              float waitTime, Ref<SceneObject> parent, Vec2 offset) {
  const Ref<SceneObject> copy = Copy(*particleEffect, *position);
  if (parent) copy->SetParent(parent.Get());
  copy->SetPositionInWorldUnits(copy->PositionInWorldUnits() + offset);
  co_await Seconds(waitTime);
  if (!copy) co_return;
  for (const Ref<Emitter>& emitter : copy->GetAllInSubtree<Emitter>()) emitter->Stop();
  co_await Seconds(3);  // particles in the air fade by themselves
  Destroy(copy);
}
