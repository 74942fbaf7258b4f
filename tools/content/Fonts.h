#pragma once

#include "Package.h"

// The installed fonts that the app uses, under "fonts". They are links: copy the folder with what they point at.
void PackFonts(PackagePart& part);
