// Reads the texts that have come into view, from the top down.
#include "concepts/scrolling/ScrollingConceptManager.h"

void ScrollingConceptManager::ToggleAutoplay() { autoPlaying = !autoPlaying; }

// Not built yet
void ScrollingConceptManager::ScheduleTTS() {}
void ScrollingConceptManager::Update() {}
