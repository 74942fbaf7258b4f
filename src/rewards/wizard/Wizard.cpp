#include "rewards/wizard/Wizard.h"

#include <algorithm>

#include "core/Util.h"
#include "engine/values/Log.h"
#include "localisation/Terms.h"

std::vector<Wizard> Wizard::All() { return Util::LoadJson<std::vector<Wizard>>("Wizards", 0); }

Wizard Wizard::FromKey(const std::string& key) {
  const std::vector<Wizard> wizards = All();
  const auto found = std::ranges::find(wizards, key, &Wizard::key);
  if (found != wizards.end()) return *found;

  Log::Warning("There is no wizard called {}", key);
  return wizards.at(0);
}

Picture Wizard::PictureOf(const Json& spellSection) {
  const Wizard wizard = FromKey(spellSection.Get("currentWizard", "C1"));
  const Json worn = spellSection["accessoryIsOnScreen"];
  const bool hatOn = worn.Get("wizardHat", false);
  const bool staffOn = worn.Get(wizard.staff, false);
  return wizard.Sprite(Dress(hatOn, staffOn));
}

std::string Wizard::Dress(bool hatOn, bool staffOn) {
  if (hatOn && staffOn) return "Both";
  if (hatOn) return "Hat";
  return staffOn ? "Staff" : "None";
}

Picture Wizard::Sprite(const std::string& dress) const { return Assets::LoadPicture("wizard/" + key + dress); }

std::vector<Potion> Potion::All() { return Util::LoadJson<std::vector<Potion>>("Potions", 0); }

std::string Potion::GetFamilyName() const {
  switch (family) {
    case transformium: return Terms::wizardFamilyTransformium();
    case explodium: return Terms::wizardFamilyExplodium();
    default: return Terms::wizardFamilyReactanium();
  }
}

std::string Potion::GetRarityName() const {
  switch (rarity) {
    case 3:
    case 4: return Terms::wizardRarityQuiteRare();
    case 5:
    case 6: return Terms::wizardRarityExtremelyRare();
    default: return Terms::wizardRarityCommon();
  }
}
