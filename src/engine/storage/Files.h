// Reads, writes, moves and deletes whole files. If the app crashes while writing, the file has either its old or its
// new content. Nothing here throws: errors are returned as messages for the log.
#pragma once

#include <expected>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace Files {

template <class T>
using Result = std::expected<T, std::string>;

Result<std::string> Read(const std::filesystem::path& file);

// Writes a temporary file next to `file`, and then renames it to `file`. Creates missing folders.
[[nodiscard]] Result<void> Write(const std::filesystem::path& file, std::string_view content);

// It isn't an error if the file doesn't exist.
[[nodiscard]] Result<void> Delete(const std::filesystem::path& file);

// Replaces any file at the new path.
[[nodiscard]] Result<void> Move(const std::filesystem::path& from, const std::filesystem::path& to);

bool Exists(const std::filesystem::path& file);

// Returns the folder that contains this program.
std::filesystem::path ProgramFolder();
// Returns the folder with the packaged content. It is called "content", and is next to the program's own folder, both
// in the build folder and when installed.
std::filesystem::path ContentFolder();

// Returns the path of a file that a document or an archive names, or nullopt if that would be outside the folder.
std::optional<std::filesystem::path> ResolveInFolder(const std::filesystem::path& folder, std::string_view name);

}  // namespace Files
