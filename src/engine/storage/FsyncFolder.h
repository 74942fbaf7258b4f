#pragma once

#include <filesystem>

namespace Files {

// Writes the folder's list of files to the disk. Until then, a power cut can undo the creation, renaming or deletion of
// a file. Returns false if that fails. Some file systems, such as a few network shares, don't support it.
bool FsyncFolder(const std::filesystem::path& folder);

}  // namespace Files
