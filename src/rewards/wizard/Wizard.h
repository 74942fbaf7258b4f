// The twelve wizards and their potions, from the documents "Wizards" and "Potions". They can be used in any scene:
//
//   figure->SetPicture(Wizard::PictureOf(friendsDocument["spell"]));   // 500 by 700
#pragma once

#include <string>
#include <vector>

#include "engine/drawing/pictures/Picture.h"
#include "engine/values/Json.h"
#include "engine/values/Members.h"

struct Wizard {
  std::string key, name;
  std::string staff;  // the one it can hold: "broom", "magicStaff" or "longStaff"
  RECORD(key, name, staff)

  static std::vector<Wizard> All();
  static Wizard FromKey(const std::string& key);  // logs an unknown key, and returns C1
  // Returns the picture of the wizard in a child's "spell" section, with everything that it wears.
  static Picture PictureOf(const Json& spellSection);

  static std::string Dress(bool hatOn, bool staffOn);  // "Both", "Hat", "Staff" or "None"
  Picture Sprite(const std::string& dress) const;
};

struct Potion {
  static constexpr int reactanium = 1, explodium = 2, transformium = 3;

  std::string key;             // for a Transformium, the key of its wizard
  std::string combinesToMake;  // if two different potions have the same value here, they make the potion with this key
  std::string description;     // a translation key
  std::string name;
  int rarity = 1, family = reactanium, price = 0;
  std::string artwork, placeholder;  // pictures
  RECORD(key, combinesToMake, description, name, rarity, family, price, artwork, placeholder)

  static std::vector<Potion> All();
  std::string GetFamilyName() const;
  std::string GetRarityName() const;
};
