#include "scheduling/placement/BlaProgressBar.h"

#include <algorithm>

#include "engine/tweens/Tween.h"
#include "engine/ui/Layout.h"

COMPONENT(BlaProgressBar)

static constexpr const char* fillAnimation = "blaProgressAnimation";

float BlaProgressBar::SegmentHeight() const { return segments->object->Height() / totalSegments; }

void BlaProgressBar::InitialiseProgressBar(int total, int filled) {
  totalSegments = total;
  filledSegments = std::min(filled, total);
  std::vector<Ref<SceneObject>> lines = segments->object->Children();
  for (size_t i = 2; i < lines.size(); ++i) Destroy(lines[i]);
  separator->SetActive(total > 1);
  if (total == 0) return;

  for (int i = 2; i < total; ++i) Duplicate(*separator);
  LayoutNow(*object);
  segments->SetGap(SegmentHeight() - separator->Height() * (total - 1) / total);
  Tweens::Stop(fillAnimation);
  progressFill->SetHeight(SegmentHeight() * filledSegments);
  int running = std::min(filledSegments + 1, total);
  star->SetAnchoredPosition({0, (running - 0.5f) * SegmentHeight()});
}

Task<void> BlaProgressBar::FillProgressToNextSegment(float percentage, bool animate) {
  Tweens::Stop(fillAnimation);
  if (filledSegments == totalSegments) co_return;
  float height = (percentage + filledSegments) * SegmentHeight();
  if (animate) {
    co_await Tweens::SizeTo(*progressFill, {progressFill->Width(), height}, 1).Id(fillAnimation);
  } else {
    progressFill->SetHeight(height);
  }
  if (percentage >= 1) ++filledSegments;
}
