// The file of finished exercises that haven't been uploaded yet, for all children on this device.
#pragma once

#include <filesystem>
#include <vector>

#include "state/progress/ExerciseAttempt.h"

namespace AttemptBacklog {

std::filesystem::path File();  // empty without a data folder
// Returns an empty list if the file is missing or damaged. A damaged file is set aside, so that it isn't overwritten.
std::vector<ExerciseAttempt> Read();
bool Write(const std::vector<ExerciseAttempt>& attempts);  // if it fails, logs the error and returns false

}  // namespace AttemptBacklog
