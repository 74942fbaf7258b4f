// Fetches the speech for these questions in advance. Browsers keep the latest clips, so they can play them offline.
#pragma once

#include <vector>

#include "data/records/Question.h"
#include "engine/tasks/Task.h"

Task<void> PrefetchSpeech(std::vector<Question> questions);
