#include "login/parts/ProductCharacters.h"

#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "localisation/SubjectName.h"

COMPONENT(ProductCharacters)

void ProductCharacters::Awake() {
  const int productId = BuildSettings::Instance->productId, count = Constants::SPELL;
  for (size_t i = 0; i < characters.size(); ++i) characters[i]->SetCharacter((productId - 1 + int(i)) % count + 1);
  if (productName) productName->SetText(SubjectName(productId));
}
