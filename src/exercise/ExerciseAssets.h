// Frees what an exercise has loaded.
#pragma once

#include "core/content/AssetManager.h"
#include "scheduling/placement/AssessmentManager.h"

// Call this when the child leaves an exercise. The placement test's data is loaded again when it's needed.
inline void ReleaseExerciseAssets() {
  AssessmentManager::ClearConceptCache();
  AssetManager::ReleaseQuestionSprites();
  AssetManager::ReleaseQuestionAudio();
}
