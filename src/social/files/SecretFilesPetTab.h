// A friend's robot, panda or wizard as the friend has dressed it, or its passport. Each product has a layout of its
// own, which fills the fields that it needs and fits the figure into the folder.
#pragma once

#include <string>
#include <vector>

#include "network/operations/BackendRecords.h"
#include "rewards/pets/PetView.h"
#include "travels/passport/Passport.h"

class SecretFilesPetTab : public Component {
 public:
  Optional<SceneObject> petPosition, petInSceneAccessoryPositions;
  Optional<SceneObject> pandaPosition, pandaInSceneAccessoryPositions;
  Optional<SceneObject> wizardPosition, cauldronPosition;
  Optional<Passport> passport;

  // The figures are drawn once.
  void ShowRobot();
  void ShowPanda();
  void ShowWizard();
  void ShowPassport();
  // By the number of a paint, or with -1 by its name. An unknown one changes nothing.
  void ChangeColor(Image& picture, int index, const std::string& colourName) const;

  FIELDS(petPosition, petInSceneAccessoryPositions, pandaPosition, pandaInSceneAccessoryPositions, wizardPosition,
         cauldronPosition, passport)

 private:
  using Worn = BackendData::LeaderboardValues;
  PetCatalogue catalogue;

  BackendData::LeaderboardData Friend() const;
  Ref<PetView> AddPet(const std::string& name, SceneObject& position) const;
  void AddAccessories(const PetView& pet, const std::vector<PetAccessory>& accessories, const Worn& worn,
                      const SceneObject& scenePositions) const;
  void AddRobotParts(PetView& robot, const Worn& worn) const;
};
