// One of the robot's six boxes. It wiggles if it contains what the robot needs next.
#pragma once

#include "engine/drawing/graphics/Image.h"
#include "engine/tweens/Tween.h"
#include "engine/ui/ScrollView.h"
#include "engine/widgets/Button.h"
#include "rewards/pets/Pet.h"

class PetScene;

class Box : public Component {
 public:
  Ref<PetScene> petScene;
  Ref<ScrollView> list;
  std::vector<PetAccessory> items;
  Ref<Button> boxButton;
  Ref<Image> boxImage, sign;
  Picture openBox, closedBox, disabledBox;
  bool shouldWiggle = false;

  void OpenBox();
  void ShowState(bool available, bool open);
  void HandleSequence();  // starts or stops the wiggling
  void ResetRotation();

  FIELDS(boxButton, boxImage, sign, openBox, closedBox, disabledBox)
  ACTIONS(OpenBox)

 private:
  Tween wiggleSequence;
};

namespace Pets {
Tween WiggleForever(SceneObject& object, float pause);
void PulseUntilTapped(Button& button);  // replaces the button's listeners, except those from the layout
}  // namespace Pets
