// The pets and what can be bought for them, built from content/rewards/pets.txt. Pictures are stored as keys.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/Constants.h"
#include "engine/values/Members.h"

enum class PetKind { Robot, Coach, Animal };
PetKind KindOfPet(const std::string& name);

struct Pet {
  std::string name;  // "RobotHead…", "Coach…", "Pet…" or "Panda"
  std::string artwork, layer2Artwork;
  std::string portrait;  // the whole pet in one picture, for the carousel
  std::vector<std::string> emotionsLayerOne, emotionsLayerTwo;
  bool isPanda = false, isRobot = false;
  RECORD(name, artwork, layer2Artwork, portrait, emotionsLayerOne, emotionsLayerTwo, isPanda, isRobot)
};

struct PetAccessory {
  std::string name;                                      // also its anchor's name, but not for robot parts and belts
  std::string jsonPropertyName, jsonSisterPropertyName;  // keys in the child's document; if it has either, it's bought
  std::string type = "Accessory";                        // or a robot's "Body", "LeftArm" … "RightFoot"
  std::string position;  // a pet only wears one item per position; "Drop" means no position
  bool hasPositionInScene = false;
  std::string parent, child;  // a candle's parent is its holder, whose child is the candle
  std::string pet = "All";    // or a word in the names of the pets that it fits, such as "Coach"
  bool isRobotPart = false, isConsumable = false;
  int price = 0, level = 0;
  Constants::Season season = Constants::Season::None;
  std::string artwork, layer2Artwork;  // the second layer is underneath, and gets the paint
  std::string animation, soundEffect, collisionSound;
  std::string physicsMaterial;  // "bouncy", or empty
  float gravityScale = 0;       // 0 for the usual gravity
  bool useCustomCentreOfMass = false;
  std::vector<float> centerOfMass;  // x and y

  bool Fits(const Pet& owner) const { return pet == "All" || owner.name.contains(pet); }
  std::string WholePictureKey() const { return "pets/" + jsonPropertyName; }

  RECORD(name, jsonPropertyName, jsonSisterPropertyName, type, position, hasPositionInScene, parent, child, pet,
         isRobotPart, isConsumable, price, level, season, artwork, layer2Artwork, animation, soundEffect,
         collisionSound, physicsMaterial, gravityScale, useCustomCentreOfMass, centerOfMass)
};

struct PaintRecord {
  int index = 0, price = 0;
  std::string name;                   // "RedPaint"
  std::string color;                  // "#DC3737"
  std::string colorJsonPropertyName;  // such as "red", which older documents store for a head's colour
  std::string jsonPropertyName;

  std::string PictureKey() const { return "pets/" + jsonPropertyName; }

  RECORD(index, price, name, color, colorJsonPropertyName, jsonPropertyName)
};

struct PetCatalogue {
  std::vector<Pet> pets;  // in the chooser's order, the panda last
  std::vector<PetAccessory> accessories, robotParts, pandaAccessories;
  std::vector<PaintRecord> paints;

  static PetCatalogue Load();
  std::optional<Pet> FindPet(const std::string& name) const;  // ignores case
  bool Contains(const std::string& jsonPropertyName) const;
};
