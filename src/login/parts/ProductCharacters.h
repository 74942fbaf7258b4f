// Shows this product's own character first, followed by the others, so that all products can use the same layout file.
#pragma once

#include <vector>

#include "engine/text/Text.h"
#include "flow/overlays/ProductLogo.h"

class ProductCharacters : public Component {
 public:
  std::vector<Ref<ProductLogo>> characters;  // this product's own comes first
  OptionalRef<Text> productName;

  void Awake() override;

  FIELDS(characters, productName)
};
