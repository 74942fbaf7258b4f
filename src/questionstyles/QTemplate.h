// Helpers that several question styles share. The visible ones have files of their own:
//
//   TileStyle      tiles that are dragged or tapped into spaces      AnswerBox          shakes after a mistake
//   AnswerPanel    up to four answer buttons next to other content   KeypadDoneButton   the Done button of a keypad
//   StyleKeyboard  the letter keyboard below a line of answers       TypingCursor       the cursor after typed text
//   TypedAnswer    compares and submits typed text
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "data/records/Question.h"
#include "engine/objects/Component.h"
#include "questionstyles/QuestionStyle.h"

namespace QTemplate {

// Adds distinct random numbers from minValue to maxValue until the list has `listSize` items. Adds nothing if the range
// has fewer numbers than that.
std::vector<int>& PopulateValues(std::vector<int>& list, int listSize, int minValue, int maxValue);

// Shuffles `answers` and turns the stage's children into buttons for them, in that order and in random colours. Hides
// the children left over. Calls `onComplete` with each answer that is tapped, for as long as the owner exists. Call
// this once for each stage. AnswerPanel is a ready-made stage that does this for you.
void AddMultipleChoice(SceneObject& mcStage, std::vector<std::string>& answers, EngineObject* owner,
                       std::function<void(const std::string& answer)> onComplete);

// The second part of a question such as "Show 7 counters.|How many are there?".
struct SecondPart {
  std::string text;      // after the last bar
  std::string audioKey;  // "<id>_questionB"
};
SecondPart ReadSecondPart(const Question& question);
// Clears the first part from the top of the screen, because the style shows the second one itself, with its own
// speaker. Reads the second part aloud if questions are read automatically.
void ReplaceFirstPart(QuestionScreen& screen, const SecondPart& secondPart, const Ref<ExerciseSpeaker>& speaker);

bool IsAboutNumbers();  // true in the maths and times tables apps

// Some prompts are recorded separately for each country. Returns the suffix for the child's country: "eng", "usa", "br"
// or "esp".
std::string SpeechLocale();

// Returns the options of a spelling question, the right one first. They are in `a`, separated by bars. If the first is
// "mis", it stands for the word itself.
std::vector<std::string> SpellingOptions(const Question& question);

// Returns the name of the clip that says a word: the word in lower case, without spaces and apostrophes. Some words,
// such as "we're", have the prefix "word_".
std::string SpokenWordKey(const std::string& word);

}  // namespace QTemplate
