// Browsers keep the clips that they have fetched for a time. So what is fetched ahead can be heard without a network.
#pragma once

#include <vector>

#include "data/records/Question.h"
#include "engine/tasks/Task.h"

Task<void> FetchSpeechAhead(std::vector<Question> questions);
