// Divides the scroll view's width evenly among the columns of the grid on the same object, whatever the window's shape.
#pragma once

#include "engine/objects/Component.h"

class EvenColumns : public Component {
 public:
  int constraintCount = 4;
  float cellHeight = 300, spacing = 24;
  float beside = 32;  // the part of the scroll view's width that isn't for the grid

  void OnEnable() override { ResizeCells(); }
  void LateUpdate() override { ResizeCells(); }

  FIELDS(constraintCount, cellHeight, spacing, beside)

 private:
  void ResizeCells();
};
