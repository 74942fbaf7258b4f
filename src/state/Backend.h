// What the child's progress asks of the backend. Without its client the answers are those of a device without a
// connection.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/tasks/Task.h"
#include "state/ExerciseAttempt.h"

namespace Backend {

// The id of the first school of this name; 0 when none is known there, none without a connection.
Task<std::optional<int>> FindSchool(int userId, std::string apiToken, std::string name, int countryId);
// Whether it succeeded.
Task<bool> RemoveAssignment(int userId, std::string apiToken, int assignmentId);
// The whole backlog with the new attempt.
void UploadExerciseAttempts(const std::vector<ExerciseAttempt>& attempts);
void LogEvent(const std::string& name, const std::string& parameter = "", const std::string& value = "");

}  // namespace Backend
