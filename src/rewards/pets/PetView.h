// The figure of a pet, with the anchors at which things are worn. It needs no room around it:
//
//   Ref<PetView> view = Instantiate<PetView>({"rewards/PetView"}, parent);
//   view->Show(*PetCatalogue::Load().FindPet("PetCat"));
#pragma once

#include <map>

#include "engine/drawing/graphics/Image.h"
#include "engine/objects/Component.h"
#include "rewards/pets/Pet.h"

class PetView : public Component {
 public:
  Ref<Image> layerOne, layerTwo;  // the second lies below: a robot's head, which takes the paint
  Ref<Image> selectedPartImage;   // what the next spray colours
  Ref<SceneObject> leftBallJoint, rightBallJoint;
  std::map<std::string, bool> partsAttached;  // by type of part, and "All"
  Ref<SceneObject> robotBodyPosition, robotLeftArmPosition, robotRightArmPosition, robotLeftLegPosition,
      robotRightLegPosition, robotLeftHandPosition, robotRightHandPosition, robotLeftFootPosition,
      robotRightFootPosition;
  std::vector<Ref<SceneObject>> accessoryPositions;
  Pet data;

  void Show(const Pet& pet);
  void ShowExpression(size_t face);
  void FadeBallJoints(float opacity, float seconds);

  Ref<SceneObject> GetRobotPartPosition(const PetAccessory& part) const { return PartPosition(part.type); }
  Ref<SceneObject> PartPosition(const std::string& type) const;            // the body's for an unknown type
  Ref<SceneObject> GetAccessoryPosition(const PetAccessory& thing) const;  // none for what is not worn
  void UpdateCurrentPartsOnRobot();
  bool Has(const std::string& type) const;
  bool HasBoth(const std::string& limb) const { return Has("Left" + limb) && Has("Right" + limb); }
  bool IsPartsParentAttached(const std::string& type) const;

  void SelectHead();
  void Select(const Ref<Image>& paintLayer);  // its part pulses once

  FIELDS(layerOne, layerTwo, leftBallJoint, rightBallJoint, robotBodyPosition, robotLeftArmPosition,
         robotRightArmPosition, robotLeftLegPosition, robotRightLegPosition, robotLeftHandPosition,
         robotRightHandPosition, robotLeftFootPosition, robotRightFootPosition, accessoryPositions)
  ACTIONS(SelectHead)

 private:
  std::vector<Picture> faces, paintLayers;  // held, so that each becomes pixels only once
};
