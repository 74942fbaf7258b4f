// Finds the audio clips that read a lesson's sentences aloud, for both kinds of lesson.
//
//   for (auto& sentence : ConceptAudio::ProcessValue(spokenText))
//     if (auto key = ConceptAudio::GetKey(sentence, ConceptAudio::GetCountry(conceptId))) …
#pragma once

#include "concepts/SpeechKeys.h"

namespace ConceptAudio {

// Returns the clip's name for this build's product, without ".mp3", or nothing if `value` has no letters or digits.
std::optional<std::string> GetKey(const std::string& value, const std::string& country);
// Returns the voice that reads the concept: "eng", "usa", "esp" or "br".
std::string GetCountry(int conceptId);

}  // namespace ConceptAudio
