// Shows the product's own character, and the others beside it, the same in every layout file.
#pragma once

#include <vector>

#include "engine/text/Text.h"
#include "flow/overlays/ProductLogo.h"

class ProductCharacters : public Component {
 public:
  std::vector<Ref<ProductLogo>> characters;  // the own one first
  Optional<Text> productName;

  void Awake() override;

  FIELDS(characters, productName)
};
