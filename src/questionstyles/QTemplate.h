// What several question styles do alike. Some of it can be seen, and has files of its own:
//
//   TileStyle      tiles that are dragged or tapped into spaces      AnswerBox      shakes after a mistake
//   LetterTiles    the same with letters                             KeypadDone     Done beside a keypad
//   WordCover      a word to be looked at and covered                TypingCursor   behind a typed text
//   StyleKeyboard  the letter keyboard below a line of answers
//   AnswerPanel    four answer buttons beside something else
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "data/records/Question.h"
#include "engine/objects/Component.h"

namespace QTemplate {

// Adds different random numbers from minValue to maxValue until the list holds `listSize`. Nothing is added when there
// are not so many numbers.
std::vector<int>& PopulateValues(std::vector<int>& list, int listSize, int minValue, int maxValue);

// Makes the stage's children answer buttons, in changing order and colours, and hides those that are left over.
// `onComplete` gets the answer that was tapped, for as long as the owner exists. Call it once for each stage.
// AnswerPanel is such a stage, and does this for you.
void AddMultipleChoice(SceneObject& mcStage, std::vector<std::string>& answers, Living* owner,
                       std::function<void(const std::string& answer)> onComplete);

// The second part of a question such as "Show 7 counters.|How many are there?".
struct SecondPart {
  std::string text;      // after the last bar
  std::string audioKey;  // "<id>_questionB"
};
SecondPart FollowUp(const Question& question);

// The ending of prompts that are spoken for each country: "eng", "usa", "br" or "esp", for the child that is playing.
std::string SpeechLocale();

// What stands between the bars of a field, without the blank parts.
std::vector<std::string> Entries(const std::string& field);

// The options of a spelling question, the right one first: `a` without its blank parts. "mis" at the front stands for
// the word itself.
std::vector<std::string> SpellingOptions(const Question& question);

// The clip that says a word: in lower case, without spaces and apostrophes. "we're" and the like begin with "word_".
std::string SpokenWordKey(const std::string& word);

// A typed or an expected word as it is compared: letter case, spaces around it, accents and the kind of dash, quotation
// mark or space don't count. The keyboard has only one of each, and a teacher's text may have any.
std::string TypedAnswer(const std::string& text);

}  // namespace QTemplate
