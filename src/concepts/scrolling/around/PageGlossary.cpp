// The words that the page explains at a tap.
#include "concepts/scrolling/ScrollingConceptManager.h"

// Not built yet
Task<void> ScrollingConceptManager::LoadGlossaryAsync() { co_return; }
void ScrollingConceptManager::CloseGlossary() {}
