// Between two questions the child waters the soil.
#include "games/donkey/HungryDonkey.h"

void HungryDonkey::SetUpWateringCan() {
  wateringCan->home = wateringCan->object->LocalPosition();
  wateringCan->onBeginDrag = {this, [this] { PourWater(); }};
  wateringCan->onDrop = {this, [this] { FinishWatering(); }};
  wateringCan->onTap = {this, [this] { FinishWatering(); }};  // a tap is enough to go on
}

void HungryDonkey::OfferWateringCan() {
  Ref<Group> look = wateringCan->object->Get<Group>();
  wateringCan->SetEnabled(false);  // until it's fully visible
  wateringCan->object->SetActive(true);
  look->SetOpacity(0);
  Tweens::FadeTo(*look, 1, 1);
  Tweens::FadeTo(*wateringCanShadow, 1, 1).Then(this, [this] { wateringCan->SetEnabled(true); });
}

void HungryDonkey::PourWater() {
  wateringCanShadow->SetOpacity(0);
  SceneObject& can = *wateringCan->object;
  Ref<AudioSource> sound = can.Get<AudioSource>();
  sound->SetVolume(1);
  sound->Play();
  water->Play();

  pouring = TweenSequence(this)
                .Append(Tweens::RotateTo(can, 30, 1))
                .Wait(3.5f)
                .Append(Tweens::RotateTo(can, 0, 0.5f))
                .Join(Tweens::Number(*sound, 1, 0, 0.5f, [sound](float volume) { sound->SetVolume(volume); }));
}

void HungryDonkey::FinishWatering() {
  pouring.Stop();
  water->Stop();
  wateringCanShadow->SetOpacity(0);

  SceneObject& can = *wateringCan->object;
  can.SetActive(false);
  can.SetLocalPosition(*wateringCan->home);
  can.SetRotation(0);
  GenerateQuestion();
}
