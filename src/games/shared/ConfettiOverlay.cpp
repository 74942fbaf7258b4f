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
  std::vector<Ref<SceneObject>> places = positions->Children();
  for (auto& place : places) {
    for (auto& confetti : place->Children()) confetti->SetActive(false);
  }
  auto isSeen = [] { return !LoadingIndicator::Instance || !LoadingIndicator::Instance->IsShowing(); };
  co_await Util::AwaitWithTimeOut(object, isSeen, confettiWaitTime);

  Shuffle(places);
  for (size_t burst = 0; burst < confettiIterations; ++burst) {
    for (auto& confetti : places.at(burst)->Children()) {
      SetConfettiOpacity(*confetti, confettiOpacity);
      confetti->SetActive(true);
    }
    GetRandomIndex(fireworkSounds)->Play();
    co_await Seconds(1);
  }
  Close();
}
