// Small values that are stored on this device by name: integers and strings. They are in one file of the data folder.
// Without a data folder, they only last until the app exits.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace StoredSettings {

int64_t GetNumber(std::string_view name, int64_t fallback = 0);
std::string GetText(std::string_view name, std::string_view fallback = "");

void SetNumber(std::string_view name, int64_t value);
void SetText(std::string_view name, std::string_view value);

bool Has(std::string_view name);
void Delete(std::string_view name);
void DeleteAll();

// Called by the frame loop at the end of every frame, and once more when the app exits.
void WriteIfChanged();

// Reads the file again, as the next launch would. Changes that haven't been written are lost.
void Load();

}  // namespace StoredSettings
