#include "shot/LessonSheet.h"

#include <fmt/core.h>

#include "concepts/paged/PreExerciseManager.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "engine/objects/Stage.h"
#include "shot/ViewSheet.h"

namespace {

// Scrolls on, past the title dialog and the locked sections, and keeps a little of the previous view.
bool ScrollOn(ScrollingConceptManager& lesson) {
  if (lesson.conceptTitleModal->object->IsActive()) {
    lesson.conceptTitleModal->object->SetActive(false);
    return true;
  }
  const float position = lesson.scrollView->Position().y;
  lesson.sections.clear();
  lesson.scrollView->SetVerticalPosition(position + lesson.ScrollPositionForTop(-0.8f * lesson.viewport->Height()) - 1);
  return lesson.scrollView->Position().y < position - 0.001f;
}

// Returns false at the lesson's end.
bool ShowMoreOfLesson() {
  if (const auto paged = Stage::Scene().GetInSubtree<PreExerciseManager>()) {
    const int before = paged->conceptManager->PageIndex();
    paged->ChangePage(1);
    return paged->conceptManager->PageIndex() > before;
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
