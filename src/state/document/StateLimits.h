// Documents also come from other devices and from other versions of the app. If their counts or times are beyond what
// any child can reach, they are clamped once, when the document is read, so that later calculations don't overflow.
#pragma once

#include "engine/values/Json.h"

void ClampCountsAndTimes(Json document);
void ClampCounts(Json reply);  // for replies from the backend, as their counts end up in the document
