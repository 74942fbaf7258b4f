// The placement's icon, which shows the next round and how many rounds there are.
#pragma once

#include "engine/drawing/graphics/Image.h"
#include "engine/text/Text.h"

class LZBaselineIcon : public Component {
 public:
  OptionalRef<SceneObject> twoLines, fourLines, sixLines, eightLines, tenLines;  // marks between the rounds
  OptionalRef<Text> iterationLabel;
  OptionalRef<Image> circleFill;

  void PopulateValues();  // for the child's own placement
  void PopulateValues(int currentIteration, int maxIterations);

  FIELDS(twoLines, fourLines, sixLines, eightLines, tenLines, iterationLabel, circleFill)
};
