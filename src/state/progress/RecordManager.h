// The child's personal bests, such as the most stars in a day.
// Each section lists them in "records", as {"recordID", "value", "date"}.
#pragma once

#include <string>

#include "engine/values/Json.h"
#include "state/document/StateSection.h"

namespace RecordManager {

// For "fastestExercise", fewer seconds are better, and 0 means that there's no record yet.
bool IsBetter(const std::string& recordKey, int value, int current);

// Returns true if `value` beats the record, and always for "longestStreak". With `alwaysUpdate`, a worse value is
// stored, too.
bool UpdateRecord(const std::string& recordKey, int value, bool alwaysUpdate, StateSection section);
// Always stores the value, in this build's section.
void UpdateRecord(const std::string& recordKey, const std::string& value);

// Returns a copy, or null if there's no such record.
Json GetRecordEntry(const std::string& recordKey, StateSection section);
// T is int or std::string. Returns 0 or an empty string if there's no such record.
template <class T>
T GetRecord(const std::string& recordKey, StateSection section) {
  return GetRecordEntry(recordKey, section)["value"].As<T>();
}

}  // namespace RecordManager
