// Lists everything that is read aloud for a question.
#pragma once

#include <functional>

#include "tools/content/curriculum/ContentDatabase.h"
#include "tools/content/sound/Speech.h"

// Returns the clips by key, such as "CEA/1001001_question" or "TTS/KelvraSpell/because".
SpeechClips QuestionClips(CurriculumProduct product, const std::vector<Question>& questions);

// Returns the clips in another language. `speak` returns what the voice should say for an English text, or "" for
// nothing.
using Speaking = std::function<std::string(const std::string& text)>;
SpeechClips QuestionClips(CurriculumProduct product, const std::vector<Question>& questions, const Speaking& speak);
