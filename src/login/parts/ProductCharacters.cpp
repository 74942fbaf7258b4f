#include "login/parts/ProductCharacters.h"

#include <algorithm>

#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "engine/assets/Catalogue.h"
#include "localisation/SubjectName.h"

COMPONENT(ProductCharacters)

void ProductCharacters::Awake() {
  const int productId = BuildSettings::Instance->productId;
  std::vector<std::string> names = {"maths", "english", "tables", "spell"};
  std::rotate(names.begin(), names.begin() + productId - 1, names.begin() + productId);
  for (size_t i = 0; i < std::min(characters.size(), names.size()); ++i) {
    characters[i]->SetPicture(Assets::LoadPicture("characters/" + names[i]));
  }
  if (productName) productName->SetText(SubjectName(productId));
}
