// What several question styles do alike.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "data/Question.h"
#include "engine/objects/Component.h"

namespace QTemplate {

// Adds different random numbers from minValue to maxValue until the list holds `listSize`. Nothing is added when there
// are not so many numbers.
std::vector<int>& PopulateValues(std::vector<int>& list, int listSize, int minValue, int maxValue);

// Makes the stage's children answer buttons, in changing order and colours, and hides those that are left over.
// `onComplete` gets the answer that was tapped, for as long as the owner exists. Call it once for each stage.
void AddMultipleChoice(SceneObject& mcStage, std::vector<std::string>& answers, Living* owner,
                       std::function<void(const std::string& answer)> onComplete);

// The options of a spelling question, the right one first: `a` without its blank parts. "mis" at the front stands for
// the word itself.
std::vector<std::string> SpellingOptions(const Question& question);

// The clip that says a word: in lower case, without spaces and apostrophes.
std::string SpokenWordKey(const std::string& word);

}  // namespace QTemplate
