// Which clip speaks a sentence of a lesson, for both kinds of lesson.
//
//   for (auto& sentence : ConceptAudio::ProcessValue(spokenText))
//     if (auto key = ConceptAudio::GetKey(sentence, ConceptAudio::GetCountry(conceptId))) …
#pragma once

#include "concepts/SpeechKeys.h"

namespace ConceptAudio {

// For the build's product, without ".mp3". A sentence without letters and digits has none.
std::optional<std::string> GetKey(const std::string& value, const std::string& country);
// Whose voice reads the concept: "eng", "usa", "esp" or "br".
std::string GetCountry(int conceptId);

}  // namespace ConceptAudio
