// A tile of a number line. Its halves have different colours if it was coloured from the start and the child has also
// found it as a right answer.
#pragma once

#include "concepts/paged/elements/ConceptElement.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/text/Text.h"

class ACUINumberline : public Component, public HandlesPointerDown {
 public:
  Ref<ConceptElement> parent;
  Ref<SceneObject> fraction;
  Ref<Image> left, pattern, right;
  Ref<Text> fractionDenominatorLabel, fractionIntegerLabel, fractionNumeratorLabel, label;

  void SetLabel(const std::string& text);  // "7", "3/4" or "1 3/4"
  std::string Number() const;
  void OnPointerDown(const PointerEvent& event) override;

  FIELDS(fraction, left, pattern, right, fractionDenominatorLabel, fractionIntegerLabel, fractionNumeratorLabel, label)
};
