#include "engine/storage/StoredSettings.h"

#include "engine/storage/DataFolder.h"
#include "engine/storage/Files.h"
#include "engine/values/Json.h"
#include "engine/values/Log.h"

namespace {

struct SettingsStore {
  std::filesystem::path folder;
  Json values = Json::Object();
  bool changed = false;
  std::string lastFailure;
};

SettingsStore& SettingsInUse() {
  static SettingsStore store;
  return store;
}

// Returns the settings of the current data folder, after loading them if necessary.
SettingsStore& LoadedSettings() {
  if (SettingsInUse().folder != DataFolder::Path()) StoredSettings::Load();
  return SettingsInUse();
}

Json ReadSettings(const std::filesystem::path& file) {
  auto text = Files::Read(file);
  if (!text) throw std::runtime_error(text.error());
  Json values = Json::Parse(*text);
  if (!values.IsObject()) throw std::runtime_error("It contains no settings");
  return values;
}

void ChangeSetting(std::string_view name, const Json& value) {
  SettingsStore& store = LoadedSettings();
  if (store.values[name] == value) return;
  store.values.Set(name, value);
  store.changed = true;
}

}  // namespace

namespace StoredSettings {

int64_t GetNumber(std::string_view name, int64_t fallback) { return LoadedSettings().values.Get(name, fallback); }

std::string GetText(std::string_view name, std::string_view fallback) {
  return LoadedSettings().values.Get(name, std::string(fallback));
}

void SetNumber(std::string_view name, int64_t value) { ChangeSetting(name, value); }
void SetText(std::string_view name, std::string_view value) { ChangeSetting(name, value); }

bool Has(std::string_view name) { return LoadedSettings().values.Has(name); }

void Delete(std::string_view name) {
  SettingsStore& store = LoadedSettings();
  if (!store.values.Has(name)) return;
  store.values.Remove(name);
  store.changed = true;
}

void DeleteAll() {
  SettingsStore& store = LoadedSettings();
  store.values = Json::Object();
  store.changed = true;
}

void WriteIfChanged() {
  SettingsStore& store = SettingsInUse();
  if (!store.changed || store.folder.empty()) return;
  const auto written = Files::Write(store.folder / "settings", store.values.WriteIndented());
  store.changed = !written;  // a full disk may have room again in a later frame

  const std::string failure = written ? "" : written.error();
  const bool isNewFailure = !written && failure != store.lastFailure;
  if (isNewFailure) Log::Error("The settings can't be saved: {}", failure);
  store.lastFailure = failure;
}

void Load() {
  SettingsStore& store = SettingsInUse();
  store = {.folder = DataFolder::Path()};
  const std::filesystem::path file = store.folder / "settings";
  if (store.folder.empty() || !Files::Exists(file)) return;
  try {
    store.values = ReadSettings(file);
  } catch (const std::exception& error) {
    const std::filesystem::path damagedFile = store.folder / "settings.damaged";
    Log::Error("The settings can't be read, so they were moved to {}: {}", damagedFile.string(), error.what());
    const auto moved = Files::Move(file, damagedFile);
    if (!moved) Log::Error("{}", moved.error());
  }
}

}  // namespace StoredSettings
