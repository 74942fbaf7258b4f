#include "state/progress/RecordManager.h"

#include <algorithm>

#include "state/document/CurrentStateManager.h"
#include "state/progress/Days.h"
#include "state/progress/StreakManager.h"

static std::vector<Json> RecordEntries(StateSection section) {
  return CurrentStateManager::GetJsonPropertyList<Json>("records", section);
}

static std::vector<Json>::iterator FindRecord(std::vector<Json>& entries, const std::string& recordKey) {
  return std::ranges::find(entries, recordKey, [](const Json& entry) { return entry.Get("recordID", ""); });
}

static void PutRecord(std::vector<Json>& entries, const std::string& recordKey, const Json& value) {
  auto entry = FindRecord(entries, recordKey);
  if (entry == entries.end()) entry = entries.insert(entry, Json::Object({{"recordID", recordKey}}));
  entry->Set("value", value);
  entry->Set("date", Days::Now());
}

bool RecordManager::IsBetter(const std::string& recordKey, int value, int current) {
  if (recordKey == "fastestExercise") return value < current || current == 0;
  return value > current;
}

bool RecordManager::UpdateRecord(const std::string& recordKey, int value, bool alwaysUpdate, StateSection appVersion) {
  if (recordKey == "longestStreak") {
    auto [first, second] = StreakManager::StreakSections();
    value = std::max({value, GetRecord<int>(recordKey, first), GetRecord<int>(recordKey, second)});
  }
  bool improved = recordKey == "longestStreak" || IsBetter(recordKey, value, GetRecord<int>(recordKey, appVersion));
  auto entries = RecordEntries(appVersion);
  if (improved || alwaysUpdate) PutRecord(entries, recordKey, value);
  // Two products share a streak, so this may change the other product's section. Don't renew the timestamp there. This
  // copy of the section may be old, and a new timestamp would undo what the child has since bought in the other
  // product.
  const bool isOwn = appVersion == "versioned" || appVersion.Name() == CurrentStateManager::GetProduct();
  CurrentStateManager::SetJsonProperty("records", entries, appVersion, CurrentStateManager::currentState, isOwn);
  return improved;
}

void RecordManager::UpdateRecord(const std::string& recordKey, const std::string& value) {
  auto entries = RecordEntries("versioned");
  PutRecord(entries, recordKey, value);
  CurrentStateManager::SetJsonProperty("records", entries, "versioned");
}

Json RecordManager::GetRecordEntry(const std::string& recordKey, StateSection appVersion) {
  auto entries = RecordEntries(appVersion);
  auto entry = FindRecord(entries, recordKey);
  return entry == entries.end() ? Json() : *entry;
}
