#include "rewards/pets/PetView.h"

#include "engine/assets/Catalogue.h"
#include "engine/tweens/Tween.h"

COMPONENT(PetView)

namespace Pets {
static const std::pair<std::string, Ref<SceneObject> PetView::*> partAnchors[] = {
    {"Body", &PetView::robotBodyPosition},           {"LeftArm", &PetView::robotLeftArmPosition},
    {"RightArm", &PetView::robotRightArmPosition},   {"LeftLeg", &PetView::robotLeftLegPosition},
    {"RightLeg", &PetView::robotRightLegPosition},   {"LeftHand", &PetView::robotLeftHandPosition},
    {"RightHand", &PetView::robotRightHandPosition}, {"LeftFoot", &PetView::robotLeftFootPosition},
    {"RightFoot", &PetView::robotRightFootPosition}};
}

void PetView::Show(const Pet& pet) {
  data = pet;
  object->name = pet.name;
  faces = Assets::LoadExistingPictures(pet.emotionsLayerOne);
  paintLayers = Assets::LoadExistingPictures(pet.emotionsLayerTwo);
  layerOne->object->SetActive(true);
  layerTwo->object->SetActive(pet.isRobot);
  ShowExpression(Face::Smiling);
}

void PetView::ShowExpression(Face face) {
  const size_t index = size_t(face);
  if (index < faces.size()) layerOne->SetPicture(faces[index]);
  if (index < paintLayers.size()) layerTwo->SetPicture(paintLayers[index]);
}

void PetView::FadeBallJoints(float opacity, float seconds) {
  for (const Ref<SceneObject>& joint : {leftBallJoint, rightBallJoint}) {
    for (const Ref<Graphic>& ball : joint->GetAllInSubtree<Graphic>()) {
      Tweens::StopTweensOf(*ball);
      if (seconds > 0) Tweens::FadeTo(*ball, opacity, seconds);
      else ball->SetOpacity(opacity);
    }
  }
}

Ref<SceneObject> PetView::PartAnchorOrBody(const std::string& type) const {
  for (auto& [name, anchor] : Pets::partAnchors)
    if (name == type) return this->*anchor;
  return robotBodyPosition;
}

Ref<SceneObject> PetView::GetAccessoryPosition(const PetAccessory& thing) const {
  const bool isPandasBelt = data.isPanda && thing.name.contains("Belt");
  const std::string anchorName = isPandasBelt ? "Belt" : thing.name;  // all belts share one anchor
  for (const Ref<SceneObject>& anchor : accessoryPositions)
    if (anchor->name == anchorName) return anchor;
  return {};
}

void PetView::UpdateCurrentPartsOnRobot() {
  if (!data.isRobot) return;

  bool isComplete = true;
  for (auto& [type, anchor] : Pets::partAnchors) {
    const bool isAttached = (this->*anchor)->ChildCount() > 0;
    partsAttached[type] = isAttached;
    isComplete &= isAttached;
  }
  partsAttached["All"] = isComplete;
}

bool PetView::Has(const std::string& type) const {
  const auto found = partsAttached.find(type);
  return found != partsAttached.end() && found->second;
}

bool PetView::IsPartsParentAttached(const std::string& type) const {
  if (type.ends_with("Arm") || type.ends_with("Leg")) return Has("Body");
  if (type.ends_with("Hand")) return HasBoth("Arm");
  if (type.ends_with("Foot")) return HasBoth("Leg");
  if (type == "Accessory") return Has("All");
  return true;
}

void PetView::SelectHead() {
  if (data.isRobot) Select(layerTwo);
}

void PetView::Select(const Ref<Image>& paintLayer) {
  selectedPartImage = paintLayer;
  for (const Ref<Image>& layer : paintLayer->object->Parent()->GetAllInSubtree<Image>()) {
    Tweens::StopTweensOf(*layer->object);
    layer->object->SetScale(1);
    Tweens::ScaleTo(*layer->object, 1.08f, 0.12f).Loop(2, /*pingPong=*/true);
  }
}
