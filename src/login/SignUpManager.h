// The pages that a new family goes through.
// Not built yet: none is ever owed
#pragma once

#include "engine/ui/View.h"
#include "ui/Callback.h"

class SignUpManager : public Component {
 public:
  static inline Ref<SignUpManager> Instance;  // the scene's own; none where there are no pages

  Ref<View> curriculumSelectionView, createChildView;

  void Show(const Ref<View>& view, Callback<> onNextButtonClicked = {}) {}
  bool ViewIsRequired(bool skipParent = false) { return false; }
  void ShowNextViewIfRequired(bool skipParent = false) {}
};
