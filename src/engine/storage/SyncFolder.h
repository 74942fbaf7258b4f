#pragma once

#include <filesystem>

namespace Files {

// Brings the names of its files to the disk: what was made, renamed or deleted there is only then safe from a power
// cut. Some file systems can't, such as a few network shares.
bool SyncFolder(const std::filesystem::path& folder);

}  // namespace Files
