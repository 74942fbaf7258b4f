#include "state/Backend.h"

#include "engine/storage/Files.h"
#include "engine/values/JsonRecords.h"
#include "engine/values/Log.h"
#include "state/WorkRecordManager.h"

namespace Backend {

Task<std::optional<int>> FindSchool(int userId, std::string apiToken, std::string name, int countryId) { return {}; }

Task<bool> RemoveAssignment(int userId, std::string apiToken, int assignmentId) { return {}; }

void UploadExerciseAttempts(const std::vector<ExerciseAttempt>& attempts) {
  auto file = WorkRecordManager::AttemptsFilePath();
  if (file.empty()) return;
  auto written = Files::Write(file, ToJson(ExerciseAttemptList{attempts}).Write());
  if (!written) Log::Error("The exercises to be sent can't be stored: {}", written.error());
}

void LogEvent(const std::string& name, const std::string& parameter, const std::string& value) {}

}  // namespace Backend
