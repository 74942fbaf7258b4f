#include "scheduling/placement/BlaProgressBar.h"

#include <algorithm>

#include "engine/tweens/Tween.h"
#include "engine/ui/Layout.h"

COMPONENT(BlaProgressBar)

static constexpr const char* fillAnimation = "blaProgressAnimation";

float BlaProgressBar::SegmentHeight() const { return segments->object->Height() / totalSegments; }

void BlaProgressBar::InitialiseProgressBar(int total, int filled) {
  constexpr int firstCopy = 2;  // after the spacer and the separator
  totalSegments = total;
  filledSegments = std::min(filled, total);
  const std::vector<Ref<SceneObject>> oldChildren = segments->object->Children();
  for (size_t i = firstCopy; i < oldChildren.size(); ++i) Destroy(oldChildren[i]);
  separator->SetActive(total > 1);
  if (total == 0) return;

  const int separatorCount = total - 1;
  for (int i = 1; i < separatorCount; ++i) Duplicate(*separator);
  LayoutNow(*object);
  // Together, a gap for each round and the separators between them are as high as the bar. For three rounds:
  // gap, separator, gap, separator, gap.
  segments->SetGap(SegmentHeight() - separator->Height() * separatorCount / total);

  Tweens::Stop(fillAnimation);
  progressFill->SetHeight(SegmentHeight() * filledSegments);
  const int currentSegment = std::min(filledSegments + 1, total);
  star->SetAnchoredPosition({0, (currentSegment - 0.5f) * SegmentHeight()});
}

Task<void> BlaProgressBar::FillProgressToNextSegment(float fraction, bool animate) {
  Tweens::Stop(fillAnimation);
  const bool isFull = filledSegments == totalSegments;
  if (isFull) co_return;

  const float height = (fraction + filledSegments) * SegmentHeight();
  if (animate) co_await Tweens::SizeTo(*progressFill, {progressFill->Width(), height}, 1).Id(fillAnimation);
  else progressFill->SetHeight(height);
  if (fraction >= 1) ++filledSegments;
}
