// The placement's icon: which round comes next, and how many there are.
#pragma once

#include "engine/drawing/graphics/Image.h"
#include "engine/text/Text.h"

class LZBaselineIcon : public Component {
 public:
  Optional<SceneObject> twoLines, fourLines, sixLines, eightLines, tenLines;  // marks between the rounds
  Optional<Text> iterationLabel;
  Optional<Image> circleFill;

  void PopulateValues();  // of the child's placement
  void PopulateValues(int currentIteration, int maxIterations);

  FIELDS(twoLines, fourLines, sixLines, eightLines, tenLines, iterationLabel, circleFill)
};
