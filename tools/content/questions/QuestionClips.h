// What is read aloud of a question.
#pragma once

#include <functional>

#include "tools/content/curriculum/ContentDatabase.h"
#include "tools/content/sound/Speech.h"

// By key: "CEA/1001001_question" or "TTS/KelvraSpell/because".
SpeechClips QuestionClips(CurriculumProduct product, const std::vector<Question>& questions);

// The same in another language. It is told what the voice says for a text.
using Speaking = std::function<std::string(const std::string& text)>;
SpeechClips QuestionClips(CurriculumProduct product, const std::vector<Question>& questions, const Speaking& speak);
