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

// Two products share a streak, so this may change the other product's section. Don't renew the timestamp there. This
// copy of the section may be old, and a new timestamp would undo what the child has since bought in the other product.
static void StoreRecordEntries(const std::vector<Json>& entries, StateSection section) {
  const bool isOwnSection = section == productSection || section.Name() == CurrentStateManager::GetProduct();
  CurrentStateManager::SetJsonProperty("records", entries, section, CurrentStateManager::currentState, isOwnSection);
}

// Two products share a streak, so both store the longest one.
static void UpdateLongestStreak(int length, StateSection section) {
  const std::string recordKey = "longestStreak";
  const auto [first, second] = StreakManager::StreakSections();
  const int longest = std::max(
      {length, RecordManager::GetRecord<int>(recordKey, first), RecordManager::GetRecord<int>(recordKey, second)});
  auto entries = RecordEntries(section);
  PutRecord(entries, recordKey, longest);
  StoreRecordEntries(entries, section);
}

bool RecordManager::UpdateRecord(const std::string& recordKey, int value, bool alwaysUpdate, StateSection section) {
  if (recordKey == "longestStreak") {
    UpdateLongestStreak(value, section);
    return true;
  }
  const bool hasImproved = IsBetter(recordKey, value, GetRecord<int>(recordKey, section));
  auto entries = RecordEntries(section);
  if (hasImproved || alwaysUpdate) PutRecord(entries, recordKey, value);
  StoreRecordEntries(entries, section);
  return hasImproved;
}

void RecordManager::UpdateRecord(const std::string& recordKey, const std::string& value) {
  auto entries = RecordEntries(productSection);
  PutRecord(entries, recordKey, value);
  StoreRecordEntries(entries, productSection);
}

Json RecordManager::GetRecordEntry(const std::string& recordKey, StateSection section) {
  auto entries = RecordEntries(section);
  auto entry = FindRecord(entries, recordKey);
  return entry == entries.end() ? Json() : *entry;
}
