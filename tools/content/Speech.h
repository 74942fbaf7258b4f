// Everything that is read aloud, spoken by the machine.
#pragma once

#include <map>

#include "ContentDatabase.h"
#include "Package.h"

// Clips of spelling and of fixed prompts are in the catalogue. Those of all other questions stand in the folder "CEA",
// which the app's data folder links.
void PackSpeech(PackagePart& part);

// What each clip says, by its key: "CEA/1001001_question" or "TTS/KelvraSpell/because".
std::map<std::string, std::string> QuestionClips(CurriculumProduct product, const std::vector<Question>& questions);
