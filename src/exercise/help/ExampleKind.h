// The kinds of worked examples that can be next to a question.
#pragma once

#include "data/records/Question.h"

enum class ExampleKind { None, Story, Picture, Text, Sound };

ExampleKind ExampleKindOf(const Question& question);
