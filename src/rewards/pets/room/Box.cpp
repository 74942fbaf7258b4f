#include "rewards/pets/room/Box.h"

#include "rewards/pets/room/PetScene.h"

COMPONENT(Box)

void Box::OpenBox() {
  if (petScene->currentlyOpenBox == Ref<Box>(this)) return;
  petScene->audioManager->PlayRandom(petScene->audioManager->openBox);
  petScene->currentlyOpenBox = this;
  petScene->SetOpenList(list);
  petScene->UpdateClickableBoxes();
}

void Box::ShowState(bool available, bool open) {
  const Picture& closedPicture = available ? closedBox : disabledBox;
  boxImage->SetPicture(open ? openBox : closedPicture);
  sign->SetOpacity(open || available ? 1 : 0.35f);
  boxButton->SetPressable(available && !open);
}

void Box::HandleSequence() {
  const bool wiggles = shouldWiggle && boxButton->IsPressable();
  if (wiggles == wiggleSequence.IsRunning()) return;
  if (!wiggles) return ResetRotation();

  Tweens::StopTweensOf(*boxImage->object);
  boxImage->object->SetRotation(0);
  wiggleSequence = Pets::WiggleForever(*boxImage->object, 1);
}

void Box::ResetRotation() {
  wiggleSequence.Stop();
  Tweens::RotateTo(*boxImage->object, 0, 0.1f);
}

Tween Pets::WiggleForever(SceneObject& object, float pause) {
  return TweenSequence(&object).Append(Tweens::PunchRotation(object, 8, 0.5f)).Wait(pause).Loop(-1);
}

void Pets::PulseUntilTapped(Button& button) {
  const Ref<SceneObject> object = button.object;
  Tweens::StopTweensOf(*object);
  object->SetScale(1);
  Tweens::ScaleTo(*object, 1.1f, 0.7f).With(Ease::InSine).Loop(-1, /*pingPong=*/true);

  button.onClick.RemoveAllListeners();  // they are from an earlier call
  button.onClick.Add(&button, [object] {
    Tweens::StopTweensOf(*object);
    object->SetScale(1);
  });
}
