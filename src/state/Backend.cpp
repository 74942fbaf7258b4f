#include "state/Backend.h"

#include "engine/values/Log.h"
#include "network/AnalyticsManager.h"
#include "network/AttemptBacklog.h"
#include "network/NetworkManager.h"
#include "state/WorkRecordManager.h"

namespace Backend {

Task<std::optional<int>> FindSchool(int userId, std::string apiToken, std::string name, int countryId) {
  if (!NetworkManager::Instance) co_return std::nullopt;
  try {
    auto reply = co_await NetworkManager::Instance->GetSchools(userId, apiToken, name, countryId);
    if (reply.error) co_return std::nullopt;
    co_return reply.data && !reply.data->schools.empty() ? reply.data->schools[0].id : 0;
  } catch (const JsonError& error) {
    Log::Warning("The answer about schools can't be read: {}", error.what());
    co_return std::nullopt;
  }
}

Task<bool> RemoveAssignment(int userId, std::string apiToken, int assignmentId) {
  if (!NetworkManager::Instance) co_return false;
  try {
    co_return !(co_await NetworkManager::Instance->RemoveAssignment(userId, apiToken, assignmentId)).error;
  } catch (const JsonError& error) {
    Log::Warning("The answer about an assignment can't be read: {}", error.what());
    co_return false;
  }
}

void UploadExerciseAttempts(const std::vector<ExerciseAttempt>& attempts) {
  if (!NetworkManager::Instance) return AttemptBacklog::Write(attempts);
  NetworkManager::Instance->UploadExerciseAttemptBacklog(attempts, WorkRecordManager::RecordExerciseUploadFailure);
}

void LogEvent(const std::string& name, const std::string& parameter, const std::string& value) {
  if (parameter.empty()) AnalyticsManager::LogEvent(name);
  else AnalyticsManager::LogEvent(name, parameter, value);
}

}  // namespace Backend
