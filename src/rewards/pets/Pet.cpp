#include "rewards/pets/Pet.h"

#include <algorithm>
#include <cctype>

#include "engine/assets/Catalogue.h"
#include "engine/values/JsonRecords.h"

PetKind KindOfPet(const std::string& name) {
  if (name.contains("Coach")) return PetKind::Coach;
  return name.contains("Robot") ? PetKind::Robot : PetKind::Animal;
}

template <class Record>
static std::vector<Record> LoadPetRecords(const std::string& document) {
  const TextAsset asset = Assets::LoadText(document);
  return asset ? FromJson<std::vector<Record>>(Json::Parse(asset.text)) : std::vector<Record>();
}

PetCatalogue PetCatalogue::Load() {
  return {.pets = LoadPetRecords<Pet>("Pets"),
          .accessories = LoadPetRecords<PetAccessory>("PetAccessories"),
          .robotParts = LoadPetRecords<PetAccessory>("RobotParts"),
          .pandaAccessories = LoadPetRecords<PetAccessory>("PandaAccessories"),
          .paints = LoadPetRecords<PaintRecord>("SprayPaints")};
}

std::optional<Pet> PetCatalogue::FindPet(const std::string& name) const {
  const auto toLower = [](unsigned char letter) { return std::tolower(letter); };
  for (const Pet& pet : pets)
    if (std::ranges::equal(pet.name, name, {}, toLower, toLower)) return pet;
  return {};
}

bool PetCatalogue::Contains(const std::string& key) const {
  for (const auto* list : {&accessories, &robotParts, &pandaAccessories})
    for (const PetAccessory& thing : *list)
      if (thing.jsonPropertyName == key || thing.jsonSisterPropertyName == key) return true;
  return std::ranges::count(paints, key, &PaintRecord::jsonPropertyName) > 0;
}
