// A bar that shows how far something is, with "3 out of 10" beside it. The fill is anchored to the left edge.
#pragma once

#include <string>

#include "engine/drawing/graphics/UIRoundedRect.h"
#include "engine/text/Text.h"

class ProgressBar : public Component {
 public:
  std::string progressTextTranslationKey;  // empty: the default one
  std::string defaultLabelKey = "labelXOutOfY";
  Ref<Text> completionText;
  Ref<UIRoundedRect> progressFill;
  Ref<SceneObject> completionIcon;  // shown when the bar is full

  void UpdateProgress(int currentValue, int maxValue);

  float AreaToFill() const { return progressFill->object->Parent()->Width(); }
  float ProgressFillHeight() const { return progressFill->object->Height(); }

  FIELDS(progressTextTranslationKey, defaultLabelKey, completionText, progressFill, completionIcon)

 private:
  void ShowFill(float part);
};
