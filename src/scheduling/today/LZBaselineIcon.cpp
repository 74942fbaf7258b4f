#include "scheduling/today/LZBaselineIcon.h"

#include "scheduling/placement/AssessmentManager.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(LZBaselineIcon)

void LZBaselineIcon::PopulateValues() {
  AssessmentData assessment = CurrentStateManager::GetAssessmentData(true).value_or(AssessmentData());
  PopulateValues(int(assessment.iterationScores.size()) + 1, AssessmentManager::GetMaxIterations(assessment.startAge));
}

void LZBaselineIcon::PopulateValues(int currentIteration, int maxIterations) {
  const std::pair<int, Ref<SceneObject>> marks[] = {
      {2, twoLines}, {4, fourLines}, {6, sixLines}, {8, eightLines}, {10, tenLines}};
  for (auto& [count, lines] : marks)
    if (lines) lines->SetActive(count == maxIterations);
  if (circleFill) circleFill->SetFill(1 - float(currentIteration) / float(std::max(maxIterations, 1)));
  if (iterationLabel) iterationLabel->SetText(fmt::format("{}/{}", currentIteration, maxIterations));
}
