#pragma once

#include "tools/content/Package.h"

// The content databases of the four products, and the tuning documents that follow from the concepts.
void PackDatabases(PackagePart& part);
