#include "rewards/wizard/Wizard.h"

#include <algorithm>

#include "core/Util.h"
#include "engine/values/Log.h"
#include "localisation/Terms.h"

std::vector<Wizard> Wizard::All() { return Util::LoadJson<std::vector<Wizard>>("Wizards", 0); }

Wizard Wizard::FromKey(const std::string& key) {
  const std::vector<Wizard> all = All();
  if (auto found = std::ranges::find(all, key, &Wizard::key); found != all.end()) return *found;
  Log::Warning("There is no wizard called {}", key);
  return all.at(0);
}

Picture Wizard::PictureOf(const Json& spellSection) {
  const Wizard wizard = FromKey(spellSection.Get("currentWizard", "C1"));
  const Json worn = spellSection["accessoryIsOnScreen"];
  return wizard.Sprite(Dress(worn.Get("wizardHat", false), worn.Get(wizard.staff, false)));
}

std::string Wizard::Dress(bool hatOn, bool staffOn) {
  return hatOn && staffOn ? "Both" : hatOn ? "Hat" : staffOn ? "Staff" : "None";
}

Picture Wizard::Sprite(const std::string& dress) const { return Assets::LoadPicture("wizard/" + key + dress); }

std::vector<Potion> Potion::All() { return Util::LoadJson<std::vector<Potion>>("Potions", 0); }

std::string Potion::GetFamilyName() const {
  if (family == transformium) return Terms::wizardFamilyTransformium();
  return family == explodium ? Terms::wizardFamilyExplodium() : Terms::wizardFamilyReactanium();
}

std::string Potion::GetRarityName() const {
  if (rarity == 5 || rarity == 6) return Terms::wizardRarityExtremelyRare();
  return rarity == 3 || rarity == 4 ? Terms::wizardRarityQuiteRare() : Terms::wizardRarityCommon();
}
