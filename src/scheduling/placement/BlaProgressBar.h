// Shows the progress of the placement assessment, with one segment for each round. They fill from the bottom up, and
// there is a star on the current one.
//
//   progressBar->InitialiseProgressBar(AssessmentManager::GetMaxIterations(), record->iterationScores.size());
//   co_await progressBar->FillProgressToNextSegment(0.4, true);   // two questions of five
#pragma once

#include "engine/objects/Component.h"
#include "engine/tasks/Task.h"
#include "engine/ui/Groups.h"

class BlaProgressBar : public Component {
 public:
  Ref<Column> segments;  // contains a spacer of zero height, the separator and the separator's copies
  Ref<SceneObject> separator;
  Ref<SceneObject> progressFill, star;  // both anchored to the bottom edge

  void InitialiseProgressBar(int totalSegments, int filledSegments);
  // Fills this fraction of the current segment. After 1, the next call fills the next segment.
  Task<void> FillProgressToNextSegment(float fraction, bool animate);

  FIELDS(segments, separator, progressFill, star)

 private:
  int totalSegments = 1, filledSegments = 1;

  float SegmentHeight() const;
};
