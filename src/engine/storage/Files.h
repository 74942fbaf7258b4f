// Whole files: read, written so that a crash leaves the old content or the new one, deleted.
// Nothing here throws: what went wrong comes back as a text for the log.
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

// Writes beside the file and renames over it. Missing folders are made.
[[nodiscard]] Result<void> Write(const std::filesystem::path& file, std::string_view content);

// A file that isn't there is no error.
[[nodiscard]] Result<void> Delete(const std::filesystem::path& file);

// Replaces what stands at the new place.
[[nodiscard]] Result<void> Move(const std::filesystem::path& from, const std::filesystem::path& to);

bool Exists(const std::filesystem::path& file);

// Where this program stands.
std::filesystem::path ProgramFolder();
// The packaged catalogue: "content" beside the program's folder, in the build folder as in an installed one.
std::filesystem::path ContentFolder();

// Where a name from a document or an archive stands in the folder; none when it would lead out of it.
std::optional<std::filesystem::path> InsideFolder(const std::filesystem::path& folder, std::string_view name);

}  // namespace Files
