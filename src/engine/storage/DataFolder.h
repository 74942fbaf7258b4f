// The folder where the running product stores its data: settings, databases and documents.
#pragma once

#include <filesystem>
#include <string_view>

namespace DataFolder {

// Returns the default data folder of a product: ~/.local/share/product, unless XDG_DATA_HOME is set.
std::filesystem::path DefaultPathFor(std::string_view product);

// Creates the folder if it is missing, readable only by this user. Call this before anything is stored.
// With an empty path, nothing is stored from now on.
void Use(const std::filesystem::path& folder);

// Keeps other programs out until Use is called again. Returns false if another program has already locked the folder.
bool Lock();

// Returns an empty path if no folder is in use.
const std::filesystem::path& Path();

}  // namespace DataFolder
