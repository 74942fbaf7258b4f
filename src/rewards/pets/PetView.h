// A pet's figure, with anchors for everything that it wears. It also works outside the pet's room:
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
  Ref<Image> layerOne, layerTwo;  // layerTwo is behind layerOne: the part of a robot's head that can be painted
  Ref<Image> selectedPartImage;   // what the next spray will paint
  Ref<SceneObject> leftBallJoint, rightBallJoint;
  std::map<std::string, bool> partsAttached;  // keyed by part type, and "All"
  Ref<SceneObject> robotBodyPosition, robotLeftArmPosition, robotRightArmPosition, robotLeftLegPosition,
      robotRightLegPosition, robotLeftHandPosition, robotRightHandPosition, robotLeftFootPosition,
      robotRightFootPosition;
  std::vector<Ref<SceneObject>> accessoryPositions;
  Pet data;

  enum class Face { Smiling, Laughing, Surprised, EyesClosed };  // in the order of the pet's pictures
  static constexpr int faceCount = 4;

  void Show(const Pet& pet);
  void ShowExpression(Face face);
  void FadeBallJoints(float opacity, float seconds);

  Ref<SceneObject> GetRobotPartPosition(const PetAccessory& part) const { return PartAnchorOrBody(part.type); }
  Ref<SceneObject> PartAnchorOrBody(const std::string& type) const;        // the body's position if the type is unknown
  Ref<SceneObject> GetAccessoryPosition(const PetAccessory& thing) const;  // null if pets can't wear it
  void UpdateCurrentPartsOnRobot();
  bool Has(const std::string& type) const;
  bool HasBoth(const std::string& limb) const { return Has("Left" + limb) && Has("Right" + limb); }
  bool IsPartsParentAttached(const std::string& type) const;  // hands, for example, need both arms

  void SelectHead();
  void Select(const Ref<Image>& paintLayer);  // also makes its part pulse once

  FIELDS(layerOne, layerTwo, leftBallJoint, rightBallJoint, robotBodyPosition, robotLeftArmPosition,
         robotRightArmPosition, robotLeftLegPosition, robotRightLegPosition, robotLeftHandPosition,
         robotRightHandPosition, robotLeftFootPosition, robotRightFootPosition, accessoryPositions)
  ACTIONS(SelectHead)

 private:
  std::vector<Picture> faces, paintLayers;  // kept, so that each is only decoded once
};
