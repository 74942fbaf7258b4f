#include "exercise/tools/Manipulative.h"

#include "localisation/Terms.h"
#include "network/AnalyticsManager.h"

COMPONENT(Manipulative)
COMPONENT(KelvraPad)

void Manipulative::Reset() {
  ClearCanvas();
  StartExtension();
  drawingArea->SetOpacity(defaultAlpha);
}

std::string KelvraPad::Title() const { return Terms::titleKelvraPad(); }
std::string KelvraPad::Description() const { return Terms::infoKelvraPad(); }

void KelvraPad::LogSelection(const std::string& questionId) const {
  AnalyticsManager::LogEvent("manipulativeKPAccessed", "questionId", questionId);
}

void KelvraPad::ToggleTransparency() {
  constexpr float transparentOpacity = 0.7f;
  const bool wasOpaque = drawingArea->Opacity() == 1;
  transparency->SetPicture(wasOpaque ? transparencyOn : transparencyOff);
  drawingArea->SetOpacity(wasOpaque ? transparentOpacity : 1);
}
