#include "ui/ProgressBar.h"

#include <algorithm>

#include "engine/ui/Layout.h"
#include "localisation/Format.h"
#include "localisation/ILocalizationManager.h"

COMPONENT(ProgressBar)

void ProgressBar::UpdateProgress(int currentValue, int maxValue) {
  int current = std::clamp(currentValue, 0, std::max(maxValue, 0));
  if (progressTextTranslationKey.empty()) progressTextTranslationKey = defaultLabelKey;
  completionText->SetText(
      Format(ILocalizationManager::GetTranslation(progressTextTranslationKey), {{"%x", current}, {"%y", maxValue}}));
  progressFill->object->SetActive(current > 0);
  completionIcon->SetActive(current > 0 && current == maxValue);
  if (current > 0) ShowFill(float(current) / float(maxValue));
}

// Never narrower than it is high, so that it stays round at both ends.
void ProgressBar::ShowFill(float part) {
  LayoutNow(*progressFill->object->Parent());
  float height = ProgressFillHeight(), width = std::max(height, part * AreaToFill());
  progressFill->object->SetSize({width, height});
  progressFill->object->SetAnchoredPosition({width * 0.5f, 0});
  progressFill->SetRadius(height);
}
