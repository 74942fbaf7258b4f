#include "shot/LessonSheet.h"

#include <fmt/core.h>

#include "concepts/paged/PreExerciseManager.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "engine/objects/Stage.h"
#include "shot/ViewSheet.h"

namespace {

// Closes the title dialog, or else scrolls on and keeps a little of the previous view. Returns false at the lesson's
// end.
bool ScrollOn(ScrollingConceptManager& lesson) {
  SceneObject& titleDialog = *lesson.conceptTitleModal->object;
  if (titleDialog.IsActive()) {
    titleDialog.SetActive(false);
    return true;
  }

  lesson.sections.clear();  // otherwise, the page would stop at locked sections
  const float positionBefore = lesson.scrollView->Position().y;
  const float step = 0.8f * lesson.viewport->Height();
  const float oneStepBelowTop = lesson.ScrollPositionForTop(-step);  // the top of the page is 1
  lesson.scrollView->SetVerticalPosition(positionBefore + oneStepBelowTop - 1);
  return lesson.scrollView->Position().y < positionBefore - 0.001f;
}

// Returns false at the lesson's end.
bool ShowMoreOfLesson() {
  if (const auto paged = Stage::Scene().GetInSubtree<PreExerciseManager>()) {
    const int indexBefore = paged->conceptManager->PageIndex();
    paged->ChangePage(1);
    return paged->conceptManager->PageIndex() > indexBefore;
  }
  const auto scrolling = ConceptConstants::ConceptManager();
  return scrolling && ScrollOn(*scrolling);
}

}  // namespace

void SaveLessonSheet(ShotHand& hand, Application& app, const std::filesystem::path& file) {
  ViewSheet sheet(app, file);
  do {
    hand.Settle();
    sheet.Add(fmt::format("view {}", sheet.Count() + 1));
  } while (ShowMoreOfLesson());
  sheet.Save();
}
