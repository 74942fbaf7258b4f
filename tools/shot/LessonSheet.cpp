#include "shot/LessonSheet.h"

#include <fmt/core.h>

#include "concepts/paged/PreExerciseManager.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "driver/ScreenCheck.h"
#include "engine/drawing/pictures/Pixels.h"
#include "engine/objects/Stage.h"
#include "engine/storage/Files.h"

namespace {

// Past its title dialog and its gates, and with a little of the view before.
bool ScrollOn(ScrollingConceptManager& lesson) {
  if (lesson.conceptTitleModal->object->IsActive()) {
    lesson.conceptTitleModal->object->SetActive(false);
    return true;
  }
  const float position = lesson.scrollView->Position().y;
  lesson.sections.clear();
  lesson.scrollView->SetVerticalPosition(position + lesson.ScrollPositionOf(-0.8f * lesson.viewport->Height()) - 1);
  return lesson.scrollView->Position().y < position - 0.001f;
}

// False at the lesson's end.
bool ShowMoreOfLesson() {
  if (const auto paged = Stage::Scene().GetBelow<PreExerciseManager>()) {
    const int before = paged->conceptManager->PageIndex();
    paged->ChangePage(1);
    return paged->conceptManager->PageIndex() > before;
  }
  const auto scrolling = ConceptConstants::ConceptManager();
  return scrolling && ScrollOn(*scrolling);
}

bool SaveInTwoColumns(const std::string& file, const std::vector<Picture>& views) {
  constexpr int gap = 16;
  const int viewWidth = views[0].Width(), viewHeight = views[0].Height(), count = int(views.size());
  const int width = std::min(count, 2) * (viewWidth + gap) - gap, height = (count + 1) / 2 * (viewHeight + gap) - gap;
  std::vector<Color32> sheet(size_t(width) * height, Color32{64, 64, 64, 255});
  for (int i = 0; i < count; ++i) {
    const std::vector<Color32>& rows = views[i].Shared()->Rows();
    const int left = i % 2 * (viewWidth + gap), top = i / 2 * (viewHeight + gap);
    for (int y = 0; y < viewHeight; ++y)
      std::copy_n(&rows[y * viewWidth], viewWidth, &sheet[size_t(top + y) * width + left]);
  }
  return SavePng(file, width, height, sheet);
}

}  // namespace

void SaveLessonSheet(ShotHand& hand, Application& app, const std::filesystem::path& file) {
  std::vector<Picture> views;
  do {
    hand.Settle();
    for (const ScreenCheck::Finding& finding : ScreenCheck::Run())
      fmt::print("view {}  {}\n", views.size() + 1, finding.Line());
    if (!app.GetDrawing().SavePicture(file))
      throw std::runtime_error("no picture could be written to " + file.string());
    views.push_back(Picture::FromBytes("view", Files::Read(file).value_or("")));
  } while (ShowMoreOfLesson());
  std::fflush(stdout);
  if (!SaveInTwoColumns(file, views)) throw std::runtime_error("no picture could be written to " + file.string());
}
