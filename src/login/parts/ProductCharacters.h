// Shows the product's own character, and the others beside it, the same in every layout file:
//
//   <image component="ProductCharacters" characters="this"/>
#pragma once

#include <vector>

#include "engine/drawing/graphics/Image.h"
#include "engine/text/Text.h"

class ProductCharacters : public Component {
 public:
  std::vector<Ref<Image>> characters;  // the own one first
  Optional<Text> productName;

  void Awake() override;

  FIELDS(characters, productName)
};
