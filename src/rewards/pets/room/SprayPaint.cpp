#include "rewards/pets/room/SprayPaint.h"

#include "engine/assets/Catalogue.h"
#include "rewards/pets/room/PetScene.h"

COMPONENT(SprayPaint)

void SprayPaint::SetUp(const PaintRecord& paint) {
  data = paint;
  object->name = paint.name;
  sprayCanImage->SetPicture(Assets::LoadPicture(paint.PictureKey()));
  priceLabelText->SetText(std::to_string(paint.price));
}

void SprayPaint::SetLocked(bool locked) {
  lockedOverlay->SetActive(locked);
  sprayCanImage->SetOpacity(locked ? 0.5f : 1);
}

Color SprayPaint::Colour() const {
  Color value;
  ParseFieldValue(data.color, value);  // the builder has checked the format
  return value;
}

void SprayPaint::Pressed() {
  const bool isLocked = lockedOverlay->ActiveSelf();
  if (isLocked) {
    petScene->audioManager->menuClick->Play();
    return petScene->OpenUnlockAccessoryPopup(this);
  }

  const bool isStillShaking = Tweens::IsTweening(*sprayCanImage->object);
  if (!isStillShaking) Tweens::PunchRotation(*sprayCanImage->object, 20, 0.4f);
  petScene->SprayPaintOnClick(*this);
}
