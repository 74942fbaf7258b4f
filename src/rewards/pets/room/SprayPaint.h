// A can of paint on the shelf. It paints the part of the robot that was touched last.
#pragma once

#include "engine/drawing/graphics/Image.h"
#include "engine/text/Text.h"
#include "rewards/pets/Pet.h"

class PetScene;

class SprayPaint : public Component {
 public:
  PaintRecord data;
  Ref<PetScene> petScene;
  Ref<Image> sprayCanImage;
  Ref<SceneObject> lockedOverlay;
  Ref<Text> priceLabelText;

  void SetUp(const PaintRecord& paint);
  void SetLocked(bool locked);
  Color Colour() const;
  void Pressed();

  FIELDS(sprayCanImage, lockedOverlay, priceLabelText)
  ACTIONS(Pressed)
};
