#include "rewards/pets/room/ChoosePet.h"

#include "engine/assets/Catalogue.h"
#include "localisation/Terms.h"
#include "rewards/pets/room/PetScene.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(ChoosePet)

void ChoosePet::OpenChooseAPet(const std::string& currentPetName) {
  if (petsToChooseFrom.empty()) return;

  constexpr int firstChoiceCount = 4;  // the list starts with a robot, a cat, a coach and a dog
  const bool isFirstChoice = currentPetName.empty();
  const int petCount = int(petsToChooseFrom.size());
  const int choiceCount = isFirstChoice ? std::min(firstChoiceCount, petCount) : petCount;
  maximumIndex = choiceCount - 1;
  closeButton->SetActive(!isFirstChoice);
  infoText->SetActive(isFirstChoice);

  const auto shownPet = std::ranges::find(petsToChooseFrom, isFirstChoice ? defaultPet : currentPetName, &Pet::name);
  currentPetIndex = shownPet == petsToChooseFrom.end() ? 0 : int(shownPet - petsToChooseFrom.begin());
  if (carousel->ChildCount() == 0) FillCarousel();
  carousel->SetAnchoredPosition({CarouselX(), 0});
  object->SetActive(true);
  UpdateNavigationContent();
}

void ChoosePet::FillCarousel() {
  for (const Pet& pet : petsToChooseFrom) {
    const float x = carousel->Width() * float(carousel->ChildCount());
    const Ref<Image> page = SceneObject::Create(pet.name + "Portrait", &*carousel)->Add<Image>();
    page->object->SetSize(carousel->Size());
    page->object->SetAnchoredPosition({x, 0});
    page->SetKeepAspect(true);
    page->SetPicture(Assets::LoadPicture(pet.portrait));
  }
}

void ChoosePet::ScrollToPet(int index) {
  currentPetIndex = std::clamp(index, 0, maximumIndex);
  petScene->audioManager->menuClick->Play();
  UpdateNavigationContent();
}

static std::string ChoosePetTitle(const std::string& petName) {
  switch (KindOfPet(petName)) {
    case PetKind::Coach: return Terms::labelChooseCoach();
    case PetKind::Robot: return Terms::labelChooseRobot();
    default: return Terms::labelChoosePet();
  }
}

void ChoosePet::UpdateNavigationContent() {
  Tweens::StopTweensOf(*carousel);
  Tweens::MoveAnchoredXTo(*carousel, CarouselX(), 0.2f);
  titleText->SetText(ChoosePetTitle(petsToChooseFrom[size_t(currentPetIndex)].name));
  previousButton->SetActive(currentPetIndex > 0);
  nextButton->SetActive(currentPetIndex < maximumIndex);
}

void ChoosePet::SavePet() {
  petScene->RemoveCurrentPet();
  CurrentStateManager::SetJsonProperty(StateKeys::pet, petsToChooseFrom[size_t(currentPetIndex)].name);
  object->SetActive(false);
  petScene->SetUpScene();
}
