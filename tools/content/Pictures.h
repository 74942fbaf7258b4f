#pragma once

#include "Package.h"

// Drawings and photographs as they are, emoji as pictures of 192 pixels, and the drawings that questions ask for.
void PackPictures(PackagePart& part);
