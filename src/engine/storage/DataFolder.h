// The folder in which the running product keeps what it stores: settings, databases, documents.
#pragma once

#include <filesystem>
#include <string_view>

namespace DataFolder {

// Where a product's data stand unless the user says otherwise: $XDG_DATA_HOME/product.
std::filesystem::path OfProduct(std::string_view product);

// Makes the folder if it is missing, readable for this user only. Call it before anything is stored.
// An empty path: nothing is stored from now on.
void Use(const std::filesystem::path& folder);

// Keeps other programs out until another folder is used. False when one of them was first.
bool Lock();

// Empty when none is in use.
const std::filesystem::path& Path();

}  // namespace DataFolder
