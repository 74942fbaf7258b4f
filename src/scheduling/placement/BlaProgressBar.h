// Shows how far the placement assessment has come: one segment for each round, filled from below, with a star beside
// the one that is being played.
//
//   progressBar->InitialiseProgressBar(AssessmentManager::GetMaxIterations(), record->iterationScores.size());
//   co_await progressBar->FillProgressToNextSegment(0.4, true);   // two questions of five
#pragma once

#include "engine/objects/Component.h"
#include "engine/tasks/Task.h"
#include "engine/ui/Groups.h"

class BlaProgressBar : public Component {
 public:
  Ref<Column> segments;  // a spacer without height, the separator and its copies
  Ref<SceneObject> separator;
  Ref<SceneObject> progressFill, star;  // both stand on the lower edge

  void InitialiseProgressBar(int totalSegments, int filledSegments);
  // The part of the running segment that is filled; with 1 the segment is done.
  Task<void> FillProgressToNextSegment(float percentage, bool animate);

  FIELDS(segments, separator, progressFill, star)

 private:
  int totalSegments = 1, filledSegments = 1;

  float SegmentHeight() const;
};
