// A document comes from other devices and other versions. What it counts is added up, and its times are reckoned with:
// values that no child can reach are limited once, when it is read, so that no sum overflows.
#pragma once

#include "engine/values/Json.h"

void LimitCountsAndTimes(Json document);
void LimitCounts(Json reply);  // of the backend, whose counts come into the document
