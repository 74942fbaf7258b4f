#include "state/progress/ExerciseKinds.h"

#include <algorithm>

#include "engine/objects/fields/FieldValues.h"
#include "state/progress/WorkRecordManager.h"

ExerciseKind ExerciseKind::WithId(int id) {
  if (id < 0) return {};  // kinds that are never recorded share the ID -1
  const auto info = std::ranges::find(exerciseTable, id, &ExerciseInfo::id);
  return info == std::end(exerciseTable) ? ExerciseKind() : Called(info->name);
}

ExerciseKind ExerciseKind::Test() const {
  const ExerciseKind test = Called(Name() + "Test");
  return test ? test : *this;
}

void ParseFieldValue(std::string_view text, ExerciseKind& value) {
  value = ExerciseKind::Called(text);
  if (!value) throw ValueError("there is no exercise '" + std::string(text) + "'");
}

const std::map<std::string, int> WorkRecordManager::exerciseIds = [] {
  std::map<std::string, int> ids;
  for (auto& kind : exerciseTable) {
    if (kind.id >= 0) ids.emplace(kind.name, kind.id);
  }
  return ids;
}();

const std::map<std::string, std::string> WorkRecordManager::exerciseToWorkRecordMap = [] {
  std::map<std::string, std::string> categories;
  for (auto& kind : exerciseTable) {
    if (!kind.category.empty()) categories.emplace(kind.name, kind.category);
  }
  return categories;
}();
