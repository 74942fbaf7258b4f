// A text with fractions or powers in it, and the base of the sentences that have a box in their blank.
#pragma once

#include "concepts/elements/text/CEText.h"

class CEEquationInline : public CEText {
 public:
  static constexpr char controlCharacters[] = "__";

  std::string Type() const override { return ConceptConstants::elementEquationInline; }
  void SetUpProperties() override;

 protected:
  // Makes the first blank as wide as the box, and lays the box over it. Without a blank the box is hidden.
  void PlaceInBlank(SceneObject& box, float width);
};
