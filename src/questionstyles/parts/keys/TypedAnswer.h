#pragma once

#include "questionstyles/QuestionStyle.h"
#include "questionstyles/parts/AnswerBox.h"
#include "ui/keys/Keyboard.h"

// Submits an answer that was typed on the keyboard, and disables the keyboard. Asks the child to confirm a wrong answer
// first, but not in the placement test, where that would give the mistake away.
void SubmitTypedAnswer(QuestionStyle& style, bool isCorrect, Keyboard& keyboard, AnswerBox& box);
