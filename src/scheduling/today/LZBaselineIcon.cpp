#include "scheduling/today/LZBaselineIcon.h"

#include "scheduling/placement/AssessmentManager.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(LZBaselineIcon)

void LZBaselineIcon::PopulateValues() {
  const AssessmentData assessment = CurrentStateManager::GetAssessmentData(true).value_or(AssessmentData());
  const int currentRound = int(assessment.iterationScores.size()) + 1;
  PopulateValues(currentRound, AssessmentManager::GetMaxIterations(assessment.startAge));
}

// The circle is filled by the share of rounds that come after this one.
void LZBaselineIcon::PopulateValues(int currentIteration, int maxIterations) {
  const std::pair<int, Ref<SceneObject>> marks[] = {
      {2, twoLines}, {4, fourLines}, {6, sixLines}, {8, eightLines}, {10, tenLines}};
  for (const auto& [count, lines] : marks) {
    if (lines) lines->SetActive(count == maxIterations);
  }
  const float begunFraction = float(currentIteration) / float(std::max(maxIterations, 1));
  if (circleFill) circleFill->SetFill(1 - begunFraction);
  if (iterationLabel) iterationLabel->SetText(fmt::format("{}/{}", currentIteration, maxIterations));
}
