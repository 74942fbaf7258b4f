#include "flow/overlays/ProductLogo.h"

#include <cmath>
#include <numbers>

#include "core/BuildSettings.h"
#include "engine/assets/Catalogue.h"
#include "engine/input/Pointer.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/Scenes.h"
#include "engine/tasks/ScopedFlag.h"
#include "engine/tasks/Waits.h"
#include "engine/values/Clock.h"
#include "engine/values/Random.h"
#include "state/SceneParameters.h"

COMPONENT(ProductLogo)
COMPONENT(ProductLogoSelect)
COMPONENT(ProductLogoSetter)
COMPONENT(ReloadApp)

static constexpr double newTextTime = 2;

void ProductLogo::Awake() {
  if (name.empty()) SetCharacter(BuildSettings::Instance->productId);
}

// Restarts the animations, because hiding the character has stopped them. If its mouth was moving for new text, that
// continues, too, because the learning zone briefly hides the character while redrawing.
void ProductLogo::OnEnable() {
  StopHurtAnimation();
  Show(_default);
  Blink();
  Talk();
  if (talkingEndsAt > Clock::Now()) speaking = TalkUntilFinished({});
}

// --- Choosing the character

void ProductLogo::SetCharacter(int productId) {
  const Character& character = characters.at(productId - 1);
  name = character.name;
  object->Get<Image>()->SetPicture(Assets::LoadPicture("characters/" + name + "/body"));
  for (const Ref<SceneObject>& pupil : pupils)
    pupil->GetInSubtree<Image>(true)->SetPicture(Assets::LoadPicture("characters/" + name + "/pupil"));
  face->object->SetAnchoredPosition(character.facePosition);
  face->object->SetScale(character.faceScale);
  LoadFaces();
}

void ProductLogo::SetCheering(bool cheers) {
  isCheering = cheers;
  LoadFaces();
}

void ProductLogo::LoadFaces() {
  auto load = [&](const char* expression) { return Assets::LoadPicture("characters/" + name + "/" + expression); };
  _default = load(isCheering ? "joy" : "rest");
  blink = load(isCheering ? "laugh" : "blink");
  hurt = load("hurt");
  sad = load("sad");
  angry = load("angry");
  talking = {load("talk1"), load("talk2"), load("talk3"), load("talk4")};
  Show(isCheering ? blink : _default);  // cheering starts with a laugh
}

Picture ProductLogo::GetExpression(const Picture& expression) {
  ShowPupils(expression == _default);
  return expression;
}

void ProductLogo::ShowPupils(bool show) {
  for (const Ref<SceneObject>& pupil : pupils) pupil->SetActive(show);
}

// --- Animations

static double RandomSeconds(double minimum, double maximum) {
  return minimum + (maximum - minimum) * Random::Fraction();
}

Routine ProductLogo::Blink() {
  while (true) {
    const bool isIdle = !isHurt && !isTalking;
    if (isIdle) {
      const bool blinksNow = Random::Whole(0, 6) == 0;
      Show(blinksNow ? blink : _default);
    }
    co_await Seconds(1);
  }
}

Routine ProductLogo::Talk() {
  while (true) {
    if (isTalking) Show(talking[Random::Whole(0, int(talking.size()))]);
    co_await Seconds(RandomSeconds(0.1, 0.3));
  }
}

// Makes the eyes follow the pointer. Until somebody touches the screen, they look at the middle of it.
void ProductLogo::Update() {
  if (!eyesFollowPointer) return;
  const Vec2 pointer = Input::PointerPosition();
  const bool isUntouched = pointer == Vec2();
  const Vec2 target = isUntouched ? Stage::Size() / 2 : pointer;
  for (const Ref<SceneObject>& pupil : pupils) {
    if (!pupil->IsActive()) continue;
    const Vec2 away = pupil->Position() - target;
    pupil->SetCanvasRotation(std::atan2(away.y, away.x) * 180 / std::numbers::pi_v<float>);
    pupil->Child(0)->SetCanvasRotation(0);  // the highlight stays at the top, wherever the eye looks
  }
}

// --- Talking

void ProductLogo::AnimateTalking() { AnimateTalkingWith({}); }

void ProductLogo::AnimateTalkingWith(const Ref<AudioSource>& voice) {
  for (const Ref<ProductLogo>& logo : Stage::Scene().GetAllInSubtree<ProductLogo>()) logo->StartTalking(voice);
}

void ProductLogo::StartTalking(const Ref<AudioSource>& voice) {
  StopHurtAnimation();
  speaking.Stop();
  talkingEndsAt = voice ? 0 : Clock::Now() + newTextTime;
  speaking = TalkUntilFinished(voice);
}

Routine ProductLogo::TalkUntilFinished(Ref<AudioSource> voice) {
  {
    ScopedFlag busy(this, isTalking);
    if (voice) co_await voice->Finished();
    else co_await Seconds(talkingEndsAt - Clock::Now());
  }
  Show(_default);
}

// --- Hurt

void ProductLogo::SetToHurt() {
  if (isTalking) return;
  isHurt = true;
  ++recentHurtCount;
  hurting.Stop();
  hurting = PlayHurtAnimation();
}

Routine ProductLogo::PlayHurtAnimation() {
  Show(hurt);
  co_await Seconds(RandomSeconds(1, 2));
  Show(recentHurtCount > 1 ? angry : sad);
  co_await Seconds(RandomSeconds(2, 4));
  Show(_default);
  isHurt = false;
  recentHurtCount = 0;
}

void ProductLogo::StopHurtAnimation() {
  hurting.Stop();
  isHurt = false;
  recentHurtCount = 0;
}

// --- By product

void ProductLogoSelect::Start() {
  for (size_t i = 0; i < logos.size(); ++i) {
    const int productId = int(i) + 1;
    logos[i]->object->SetActive(productId == BuildSettings::Instance->productId);
  }
}

void ProductLogoSetter::Start() {
  const size_t index = BuildSettings::Instance->productId - 1;
  if (index < productLogos.size()) object->Get<Image>()->SetPicture(productLogos[index]);
}

void ReloadApp::reloadScene() { SceneParameters::LoadScene(Scenes::Active()); }
