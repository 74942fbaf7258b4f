// One tile of a number line. Its halves can have different colours: marked from the start, and found by the child.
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
