#pragma once

#include "Package.h"

// Packs the installed fonts that the app uses, as symbolic links in "fonts". Follow the links when you copy the folder.
void PackFonts(PackagePart& part);
