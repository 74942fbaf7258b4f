// Handwritten digits for the recogniser: "GestureSet/Numeric/7-2" is the second sample of a seven.
#pragma once

#include "Package.h"

void PackDigitSamples(PackagePart& part);
