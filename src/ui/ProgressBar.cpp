#include "ui/ProgressBar.h"

#include <algorithm>
#include <cmath>

#include "engine/ui/Layout.h"
#include "localisation/Format.h"
#include "localisation/ILocalizationManager.h"

COMPONENT(ProgressBar)

void ProgressBar::UpdateProgress(int currentValue, int maxValue) {
  const int shownValue = std::clamp(currentValue, 0, std::max(maxValue, 0));
  if (progressTextTranslationKey.empty()) progressTextTranslationKey = defaultLabelKey;
  if (completionText) {
    const std::string caption = ILocalizationManager::GetTranslation(progressTextTranslationKey);
    completionText->SetText(Format(caption, {{"%x", shownValue}, {"%y", maxValue}}));
  }
  SetFraction(shownValue > 0 ? float(shownValue) / float(maxValue) : 0);
}

void ProgressBar::SetFraction(float newFraction) {
  fraction = std::isnan(newFraction) ? 0 : std::clamp(newFraction, 0.f, 1.f);
  progressFill->object->SetActive(fraction > 0);
  if (completionIcon) completionIcon->SetActive(fraction == 1);
  if (fraction > 0) ResizeFill(fraction);
}

void ProgressBar::LateUpdate() {
  if (fraction > 0 && AreaToFill() != lastBarWidth) ResizeFill(fraction);
}

// The fill is never narrower than it is high, so that both ends stay round.
void ProgressBar::ResizeFill(float newFraction) {
  LayoutNow(*progressFill->object->Parent());
  lastBarWidth = AreaToFill();
  const float height = ProgressFillHeight();
  const float width = std::max(height, newFraction * lastBarWidth);
  progressFill->object->SetSize({width, height});
  progressFill->object->SetAnchoredPosition({width * 0.5f, 0});
  progressFill->SetRadius(height);
}
