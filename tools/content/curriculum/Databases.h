#pragma once

#include "tools/content/Package.h"

// Packs the content databases of the four products, and the tuning documents that depend on the concepts.
void PackDatabases(PackagePart& part);
