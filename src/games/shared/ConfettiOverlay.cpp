#include "games/shared/ConfettiOverlay.h"

#include "core/Util.h"
#include "core/helpers/CollectionExtensions.h"
#include "engine/animation/Emitter.h"
#include "flow/overlays/LoadingIndicator.h"

COMPONENT(ConfettiOverlay)

void ConfettiOverlay::SetConfettiOpacity(SceneObject& confetti, float opacity) {
  Ref<Emitter> emitter = confetti.Get<Emitter>();
  if (!emitter) return;
  Color colour = emitter->GetColor();
  colour.a = opacity;
  emitter->SetColor(colour);
}

Routine ConfettiOverlay::PlayConfetti() {
  std::vector<Ref<SceneObject>> bursts = positions->Children();
  for (auto& burst : bursts) {
    for (auto& confetti : burst->Children()) confetti->SetActive(false);
  }
  co_await Util::AwaitWithTimeOut(object, LoadingIndicator::IsHidden, confettiWaitTime);

  Shuffle(bursts);
  for (size_t i = 0; i < confettiIterations; ++i) {
    for (auto& confetti : bursts.at(i)->Children()) {
      SetConfettiOpacity(*confetti, confettiOpacity);
      confetti->SetActive(true);
    }
    GetRandomIndex(fireworkSounds)->Play();
    co_await Seconds(1);
  }
  Close();
}
