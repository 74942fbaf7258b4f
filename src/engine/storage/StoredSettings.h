// Small values of this device that outlive the app's run: whole numbers and texts, by name. They stand in
// one file of the data folder; without a data folder they last as long as the process.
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

// The frame loop calls it at the end of every frame, and once more when the app ends.
void WriteIfChanged();

// Reads the file again, as the next start of the app would. Changes that were not written are gone.
void Load();

}  // namespace StoredSettings
