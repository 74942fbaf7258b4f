// Asks for the school year before the sample questions.
// Not built yet
#pragma once

#include "login/signup/SignUpView.h"

class QuestionLevelView : public SignUpView {};
