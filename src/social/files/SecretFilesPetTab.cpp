#include "social/files/SecretFilesPetTab.h"

#include <algorithm>

#include "core/Util.h"
#include "core/helpers/StringExtensions.h"
#include "engine/values/Log.h"
#include "rewards/wizard/WizardView.h"
#include "social/files/FolderElement.h"

COMPONENT(SecretFilesPetTab)

static constexpr int findByName = -1;  // passed to ChangeColor instead of a paint's index

BackendData::LeaderboardData SecretFilesPetTab::Friend() const {
  const BackendData::LeaderboardData* row = object->GetInParents<FolderElement>()->Row();
  return row ? *row : BackendData::LeaderboardData();
}

// --- Robot and panda

void SecretFilesPetTab::ShowRobot() {
  const bool isCreated = petPosition->ChildCount() > 0;
  if (isCreated) return;
  catalogue = PetCatalogue::Load();
  const auto data = Friend().mathsLeaderboardData.value_or(BackendData::MathsLeaderboardData());
  const std::string name = data.currentPet.empty() ? "RobotHeadOne" : data.currentPet;
  const Ref<PetView> pet = AddPet(name, *petPosition);
  if (!pet) return;

  AddAccessories(*pet, catalogue.accessories, data.accessoryIsOnScreen, *petInSceneAccessoryPositions);
  if (!pet->data.isRobot) return;  // other pets have no parts to choose or paint
  AddRobotParts(*pet, data.accessoryIsOnScreen);
  // The colour is a paint's index or its name.
  if (const std::optional<std::string> colour = data.robotHeadColour.ToString())
    ChangeColor(*pet->layerTwo, ParseInt(*colour, findByName), *colour);
}

void SecretFilesPetTab::ShowPanda() {
  const bool isCreated = pandaPosition->ChildCount() > 0;
  if (isCreated) return;
  catalogue = PetCatalogue::Load();
  const auto data = Friend().tablesLeaderboardData.value_or(BackendData::TablesLeaderboardData());
  const Ref<PetView> panda = AddPet("Panda", *pandaPosition);
  if (!panda) return;
  AddAccessories(*panda, catalogue.pandaAccessories, data.accessoryIsOnScreen, *pandaInSceneAccessoryPositions);
}

Ref<PetView> SecretFilesPetTab::AddPet(const std::string& name, SceneObject& slot) const {
  const std::optional<Pet> pet = catalogue.FindPet(name);
  if (!pet) {
    Log::Warning("A friend's pet is left out: {}", name);
    return {};
  }
  const Ref<PetView> view = Instantiate<PetView>({"rewards/PetView"}, &slot);
  view->Show(*pet);
  view->object->GetOrAdd<Group>()->catchesTouches = false;  // the pet doesn't react to touches here
  return view;
}

static Ref<Image> AddPetPicture(SceneObject& slot, const std::string& name, const std::string& artwork) {
  const Ref<Image> image = SceneObject::Create(name, &slot)->Add<Image>();
  image->object->SetSize(slot.Size());
  image->SetKeepAspect(true);
  if (!artwork.empty()) Util::LoadSpriteToImage(artwork, image);
  image->SetEnabled(bool(image->GetPicture()));
  return image;
}

void SecretFilesPetTab::AddAccessories(const PetView& pet, const std::vector<PetAccessory>& accessories,
                                       const WornAccessories& worn, const SceneObject& scenePositions) const {
  for (const auto& [key, value] : worn) {
    if (!catalogue.Contains(key)) Log::Warning("A friend's accessory is left out: {}", key);
  }

  for (const PetAccessory& accessory : accessories) {
    const bool isWorn = worn.contains(accessory.jsonPropertyName);
    const bool fits = pet.data.isPanda || accessory.Fits(pet.data);
    const bool hasPosition = accessory.position != "Drop";  // otherwise, it can only lie around in the pet's room
    if (!isWorn || !hasPosition || !fits) continue;
    const Ref<SceneObject> slot =
        accessory.hasPositionInScene ? scenePositions.Find(accessory.name) : pet.GetAccessoryPosition(accessory);
    if (slot) AddPetPicture(*slot, accessory.jsonPropertyName, accessory.artwork);
  }
}

void SecretFilesPetTab::AddRobotParts(PetView& robot, const WornAccessories& worn) const {
  for (const PetAccessory& part : catalogue.robotParts) {
    if (!worn.contains(part.jsonPropertyName)) continue;
    if (part.type == "Body") robot.FadeBallJoints(/*opacity=*/1, /*seconds=*/0);  // these joints belong to the body
    SceneObject& slot = *robot.GetRobotPartPosition(part);
    const Ref<Image> paintedLayer = AddPetPicture(slot, "layerTwo", part.layer2Artwork);
    AddPetPicture(slot, "layerOne", part.artwork);

    const Json& colour = worn.at(part.jsonPropertyName);
    if (colour.IsString()) ChangeColor(*paintedLayer, findByName, colour.As<std::string>());
    else if (colour.GetKind() == Json::Kind::Integer) ChangeColor(*paintedLayer, colour.As(0), "");
  }
}

// Uses the paints of the robot's room, so that a friend's robot looks the same in both places.
void SecretFilesPetTab::ChangeColor(Image& picture, int index, const std::string& colourName) const {
  auto isChosen = [&](const PaintRecord& paint) {
    return index == findByName ? paint.colorJsonPropertyName == colourName : paint.index == index;
  };
  const auto paint = std::ranges::find_if(catalogue.paints, isChosen);
  if (paint == catalogue.paints.end()) return;
  Color colour;
  ParseFieldValue(paint->color, colour);
  picture.SetColor(colour);
}

// --- The wizard

static Json WizardItems(const BackendData::LeaderboardValues& received) {
  Json items = Json::Object();
  for (const auto& [name, value] : received) {
    if (value.GetKind() == Json::Kind::Bool) items.Set(name, value);
    else Log::Warning("A friend's accessory is left out: {}", name);
  }
  return items;
}

// Each wizard has a size and height of its own.
static void PlaceWizard(const WizardView& wizard) {
  const Json entry = Util::LoadJsonAsObjectTree("PetAvatarsSpell", 0)[Culture::Invariant().Upper(wizard.data.key)];
  const float scaleFactor = entry.Get("scaleFactor", 0.f);
  wizard.object->SetScale(scaleFactor > 0 ? scaleFactor : 1);
  wizard.object->SetLocalPosition({0, entry.Get("yOffset", 0.f)});
}

void SecretFilesPetTab::ShowWizard() {
  const bool isCreated = wizardPosition->ChildCount() > 1;  // the first child is the shadow
  if (isCreated) return;
  const auto data = Friend().spellLeaderboardData.value_or(BackendData::SpellLeaderboardData());
  const Json items = WizardItems(data.accessoryIsOnScreen);

  const Ref<WizardView> wizard = Instantiate<WizardView>({"rewards/WizardView"}, wizardPosition.Get());
  const std::string name = data.currentWizard.empty() ? "C1" : data.currentWizard;
  wizard->ShowWizardOf(Json::Object({{"currentWizard", name}, {"accessoryIsOnScreen", items}}));
  cauldronPosition->SetActive(items.Get("cauldron", false));
  PlaceWizard(*wizard);
}

// --- The passport

void SecretFilesPetTab::ShowPassport() {
  const auto data = Friend().englishLeaderboardData.value_or(BackendData::EnglishLeaderboardData());
  passport->InitialiseStampsFromCurrentState(Friends::ToJsonObject(data.countriesVisited));
  passport->OpenAtFirstStamp();
}
