// The child's bests, such as most stars in a day: {"recordID", "value", "date"} in the "records" of a section.
#pragma once

#include <optional>
#include <string>
#include <type_traits>

#include "engine/values/Json.h"
#include "state/document/StateSection.h"

namespace RecordManager {

// In the fastest exercise fewer seconds are better, and 0 is none yet.
bool IsBetter(const std::string& recordKey, int value, int current);

// Whether the value is better than the one held. With `alwaysUpdate` it is kept in any case.
bool UpdateRecord(const std::string& recordKey, int value, bool alwaysUpdate, StateSection appVersion);
// A text is always kept, in the section of this build.
void UpdateRecord(const std::string& recordKey, const std::string& value);

// A copy; null when there is none.
Json GetRecordEntry(const std::string& recordKey, StateSection appVersion);
// An int or a text; 0 or empty when there is none.
template <class T>
T GetRecord(const std::string& recordKey, StateSection appVersion) {
  return GetRecordEntry(recordKey, appVersion)["value"].As<T>();
}

}  // namespace RecordManager
