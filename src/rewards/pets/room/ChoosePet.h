// The carousel for choosing a pet. The first choice is between four pets, and later ones are between all of them.
#pragma once

#include "engine/text/Text.h"
#include "rewards/pets/Pet.h"

class PetScene;

class ChoosePet : public Component {
 public:
  static constexpr const char* defaultPet = "RobotHeadOne";

  Ref<PetScene> petScene;
  std::vector<Pet> petsToChooseFrom;
  Ref<SceneObject> carousel;  // a page for each pet, side by side
  Ref<Text> titleText;
  Ref<SceneObject> infoText, nextButton, previousButton, closeButton;
  int maximumIndex = 3;

  void OpenChooseAPet(const std::string& currentPetName);  // empty for the first choice
  void PreviousPet() { ScrollToPet(currentPetIndex - 1); }
  void NextPet() { ScrollToPet(currentPetIndex + 1); }
  void UpdateNavigationContent();
  void SavePet();
  void Close() { object->SetActive(false); }

  FIELDS(carousel, titleText, infoText, nextButton, previousButton, closeButton)
  ACTIONS(PreviousPet, NextPet, SavePet, Close)

 private:
  int currentPetIndex = 0;

  void FillCarousel();
  void ScrollToPet(int index);
  float CarouselX() const { return -carousel->Width() * float(currentPetIndex); }
};
