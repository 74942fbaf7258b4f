// A bar that shows how far something is, with "3 out of 10" beside it. The fill is anchored to the left edge.
#pragma once

#include <string>

#include "engine/drawing/graphics/UIRoundedRect.h"
#include "engine/text/Text.h"

class ProgressBar : public Component {
 public:
  std::string progressTextTranslationKey;  // empty: the default one
  std::string defaultLabelKey = "labelXOutOfY";
  Optional<Text> completionText;
  Ref<UIRoundedRect> progressFill;
  Optional<SceneObject> completionIcon;  // shown when the bar is full

  void UpdateProgress(int currentValue, int maxValue);
  void SetFraction(float part);  // from 0 to 1; the text stays as it is
  float Fraction() const { return fraction; }

  float AreaToFill() const { return progressFill->object->Parent()->Width(); }
  float ProgressFillHeight() const { return progressFill->object->Height(); }

  void LateUpdate() override;  // the window can change its shape

  FIELDS(progressTextTranslationKey, defaultLabelKey, completionText, progressFill, completionIcon)

 private:
  float fraction = 0;
  float filledArea = 0;  // how wide the whole bar was then

  void ShowFill(float part);
};
