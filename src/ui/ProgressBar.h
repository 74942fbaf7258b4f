// A progress bar, with an optional caption such as "3 out of 10". The fill must be anchored to the left edge.
#pragma once

#include <string>

#include "engine/drawing/graphics/UIRoundedRect.h"
#include "engine/text/Text.h"

class ProgressBar : public Component {
 public:
  std::string progressTextTranslationKey;  // if empty, defaultLabelKey
  std::string defaultLabelKey = "labelXOutOfY";
  OptionalRef<Text> completionText;
  Ref<UIRoundedRect> progressFill;
  OptionalRef<SceneObject> completionIcon;  // shown when the bar is full

  void UpdateProgress(int currentValue, int maxValue);
  void SetFraction(float newFraction);  // from 0 to 1; doesn't change the caption
  float Fraction() const { return fraction; }

  float AreaToFill() const { return progressFill->object->Parent()->Width(); }
  float ProgressFillHeight() const { return progressFill->object->Height(); }

  void LateUpdate() override;  // adapts the fill when the window is resized

  FIELDS(progressTextTranslationKey, defaultLabelKey, completionText, progressFill, completionIcon)

 private:
  float fraction = 0;
  float lastBarWidth = 0;  // the bar's full width when the fill was last resized

  void ResizeFill(float newFraction);
};
