// Shares the width of the scroll view among the columns of the grid on the same object, in every shape of window.
#pragma once

#include "engine/objects/Component.h"

class EvenColumns : public Component {
 public:
  int constraintCount = 4;
  float cellHeight = 300, spacing = 24;
  float beside = 32;  // of the scroll view's width that the grid doesn't get

  void OnEnable() override { Fit(); }
  void LateUpdate() override { Fit(); }

  FIELDS(constraintCount, cellHeight, spacing, beside)

 private:
  void Fit();
};
