#include "login/parts/ProductCharacters.h"

#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "localisation/SubjectName.h"

COMPONENT(ProductCharacters)

void ProductCharacters::Awake() {
  constexpr int productCount = Constants::SPELL;  // the last product's ID
  const int productId = BuildSettings::Instance->productId;
  for (size_t i = 0; i < characters.size(); ++i) {  // for product 3, shows 3, 4, 1 and 2
    const int characterId = (productId - 1 + int(i)) % productCount + 1;
    characters[i]->SetCharacter(characterId);
  }
  if (productName) productName->SetText(SubjectName(productId));
}
