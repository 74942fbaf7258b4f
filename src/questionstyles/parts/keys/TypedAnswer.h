// For styles in which the child types text: what counts as the same text, and how it's submitted.
#pragma once

#include <string>

#include "questionstyles/QuestionStyle.h"
#include "questionstyles/parts/AnswerBox.h"
#include "ui/keys/Keyboard.h"

// Submits an answer that was typed on the keyboard, and disables the keyboard. Asks the child to confirm a wrong answer
// first, but not in the placement test, where that would give the mistake away.
void SubmitTypedAnswer(QuestionStyle& style, bool isCorrect, Keyboard& keyboard, AnswerBox& box);

// The functions below normalise a typed or expected text, so that the two can be compared.

// For a word. Letter case, surrounding spaces, accents, and the kind of dash, quotation mark or space don't count,
// because the keyboard only has one of each, and a teacher's text may have any.
std::string NormaliseAnswer(const std::string& text);
// For a part of a sentence. Capitals count, but the kind of dash or quotation mark doesn't.
std::string NormaliseText(const std::string& text);
// The same for a whole sentence, where leading, trailing and repeated spaces don't count either.
std::string NormaliseSentence(const std::string& text);
