// What is read aloud of a question.
#pragma once

#include "tools/content/curriculum/ContentDatabase.h"
#include "tools/content/sound/Speech.h"

// By key: "CEA/1001001_question" or "TTS/KelvraSpell/because".
SpeechClips QuestionClips(CurriculumProduct product, const std::vector<Question>& questions);
