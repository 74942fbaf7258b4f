// The work of a child who has used the app for a year, for benchmarks that need a full document.
#pragma once

#include "engine/values/Json.h"

// Returns the last 28 days, as a section of the child's document lists them. The app doesn't keep any more. There are
// six exercises on each day, about one topic. Today's topic is `firstConcept`, yesterday's is the next one, and so on.
Json FourWeeksOfWork(int firstConcept);
