#pragma once

#include <filesystem>

namespace Files {

// Writes the folder's list of files to the disk. Until then, a power cut can undo the creation, renaming or deletion of
// a file. Returns false if that fails, because some file systems don't support it, such as a few network shares.
bool SyncFolder(const std::filesystem::path& folder);

}  // namespace Files
