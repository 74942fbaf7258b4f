// Text with fractions or powers. Also the base class of sentences that have a box in their blank.
#pragma once

#include "concepts/elements/text/CEText.h"

class CEEquationInline : public CEText {
 public:
  static constexpr char controlCharacters[] = "__";  // mark a blank

  std::string Type() const override { return ConceptConstants::elementEquationInline; }
  void SetUpProperties() override;

 protected:
  // Makes the first blank as wide as the box, and puts the box over it. Hides the box if there is no blank.
  void PlaceInBlank(SceneObject& box, float width);
};
