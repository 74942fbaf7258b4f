// The file of finished exercises that the backend has not got yet, those of all children on this device.
#pragma once

#include <filesystem>
#include <vector>

#include "state/progress/ExerciseAttempt.h"

namespace AttemptBacklog {

std::filesystem::path File();  // empty without a data folder
// No entries when the file is missing or damaged.
std::vector<ExerciseAttempt> Read();
bool Write(const std::vector<ExerciseAttempt>& attempts);  // false, and logged, when it fails

}  // namespace AttemptBacklog
