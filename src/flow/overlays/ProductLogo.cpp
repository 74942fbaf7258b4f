#include "flow/overlays/ProductLogo.h"

#include <cmath>
#include <numbers>

#include "core/BuildSettings.h"
#include "core/Util.h"
#include "engine/scenes/Scenes.h"
#include "engine/tasks/Waits.h"
#include "engine/values/Random.h"
#include "state/SceneParameters.h"

COMPONENT(ProductLogo)
COMPONENT(ProductLogoSelect)
COMPONENT(ProductLogoSetter)
COMPONENT(ReloadApp)

// At each showing: what went on has ended with the last one.
void ProductLogo::OnEnable() {
  isHurt = false;
  hurtsOfEpisode = 0;
  Show(_default);
  Blink();
  Talk();
}

Picture ProductLogo::GetExpression(const Picture& face) {
  ShowPupils(face == _default);
  return face;
}

void ProductLogo::ShowPupils(bool show) {
  for (const Ref<SceneObject>& pupil : pupils) pupil->SetActive(show);
}

// --- Alive

static double SecondsBetween(double least, double most) { return least + (most - least) * Random::Fraction(); }

Routine ProductLogo::Blink() {
  while (true) {
    if (!isHurt && !isTalking) Show(Random::Whole(0, 6) == 0 ? blink : _default);
    co_await Seconds(1);
  }
}

Routine ProductLogo::Talk() {
  while (true) {
    if (isTalking && !talking.empty()) Show(talking[Random::Whole(0, int(talking.size()))]);
    co_await Seconds(SecondsBetween(0.1, 0.3));
  }
}

void ProductLogo::Update() {
  if (!eyesFollowPointer) return;
  const Vec2 finger = Util::TouchPosition();
  for (const Ref<SceneObject>& pupil : pupils) {
    if (!pupil->IsActive()) continue;
    const Vec2 away = pupil->Position() - finger;
    pupil->SetWorldRotation(std::atan2(away.y, away.x) * 180 / std::numbers::pi_v<float>);
  }
}

// --- Hurt

void ProductLogo::SetToHurt() {
  if (isTalking) return;
  isHurt = true;
  ++hurtsOfEpisode;
  hurting.Stop();
  hurting = Suffer();
}

Routine ProductLogo::Suffer() {
  Show(hurt);
  co_await Seconds(SecondsBetween(1, 2));
  Show(hurtsOfEpisode > 1 ? angry : sad);
  co_await Seconds(SecondsBetween(2, 4));
  Show(_default);
  isHurt = false;
  hurtsOfEpisode = 0;
}

// --- By product

void ProductLogoSelect::Start() {
  for (size_t i = 0; i < logos.size(); ++i)
    logos[i]->object->SetActive(BuildSettings::Instance->productId == int(i) + 1);
}

void ProductLogoSetter::Start() {
  const size_t place = BuildSettings::Instance->productId - 1;
  if (place < productLogos.size()) object->Get<Image>()->SetPicture(productLogos[place]);
}

void ReloadApp::reloadScene() { SceneParameters::LoadScene(Scenes::Active()); }
