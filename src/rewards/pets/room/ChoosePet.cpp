#include "rewards/pets/room/ChoosePet.h"

#include "engine/assets/Catalogue.h"
#include "localisation/Terms.h"
#include "rewards/pets/room/PetScene.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(ChoosePet)

void ChoosePet::OpenChooseAPet(const std::string& currentPetName) {
  const bool isFirst = currentPetName.empty();
  const int last = int(petsToChooseFrom.size()) - 1;
  if (last < 0) return;
  maximumIndex = isFirst ? std::min(3, last) : last;
  closeButton->SetActive(!isFirst);
  infoText->SetActive(isFirst);
  const auto found = std::ranges::find(petsToChooseFrom, isFirst ? defaultPet : currentPetName, &Pet::name);
  currentPetIndex = found == petsToChooseFrom.end() ? 0 : int(found - petsToChooseFrom.begin());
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

void ChoosePet::UpdateNavigationContent() {
  Tweens::StopTweensOf(*carousel);
  Tweens::MoveAnchoredXTo(*carousel, CarouselX(), 0.2f);
  const std::string& name = petsToChooseFrom[size_t(currentPetIndex)].name;
  titleText->SetText(name.contains("Coach")   ? Terms::labelChooseCoach()
                     : name.contains("Robot") ? Terms::labelChooseRobot()
                                              : Terms::labelChoosePet());
  previousButton->SetActive(currentPetIndex > 0);
  nextButton->SetActive(currentPetIndex < maximumIndex);
}

void ChoosePet::SavePet() {
  petScene->RemoveCurrentPet();
  CurrentStateManager::SetJsonProperty(StateKeys::pet, petsToChooseFrom[size_t(currentPetIndex)].name);
  object->SetActive(false);
  petScene->SetUpScene();
}
