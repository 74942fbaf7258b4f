// Shows a friend's robot, panda or wizard the way they have dressed it, or their passport. Each product has its own
// layout, which sets the fields that it needs, and fits the figure into the folder.
#pragma once

#include <string>
#include <vector>

#include "network/operations/BackendRecords.h"
#include "rewards/pets/PetView.h"
#include "travels/passport/Passport.h"

class SecretFilesPetTab : public Component {
 public:
  OptionalRef<SceneObject> petPosition, petInSceneAccessoryPositions;
  OptionalRef<SceneObject> pandaPosition, pandaInSceneAccessoryPositions;
  OptionalRef<SceneObject> wizardPosition, cauldronPosition;
  OptionalRef<Passport> passport;

  // Each figure is only created the first time.
  void ShowRobot();
  void ShowPanda();
  void ShowWizard();
  void ShowPassport();
  // Finds the paint by its index, or if that's -1, by its name. Ignores unknown paints.
  void ChangeColor(Image& picture, int index, const std::string& colourName) const;

  FIELDS(petPosition, petInSceneAccessoryPositions, pandaPosition, pandaInSceneAccessoryPositions, wizardPosition,
         cauldronPosition, passport)

 private:
  using WornAccessories = BackendData::LeaderboardValues;
  PetCatalogue catalogue;

  BackendData::LeaderboardData Friend() const;
  Ref<PetView> AddPet(const std::string& name, SceneObject& slot) const;
  void AddAccessories(const PetView& pet, const std::vector<PetAccessory>& accessories, const WornAccessories& worn,
                      const SceneObject& scenePositions) const;
  void AddRobotParts(PetView& robot, const WornAccessories& worn) const;
};
