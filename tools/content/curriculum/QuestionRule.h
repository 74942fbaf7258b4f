// A question line from the files: either a single question, or a rule that makes several.
#pragma once

#include <random>
#include <set>
#include <string>
#include <vector>

#include "Curriculum.h"
#include "Formula.h"
#include "tools/content/LineReader.h"

struct QuestionRule {
  int count = 1;                   // "x4"
  bool placement = false;          // the placement test asks this question, too
  bool story = false;              // shown next to the last page of the lesson
  std::string kind;                // number, choice, true, …
  std::string styleCode;           // used instead of a kind: then `parts` are the row's fields
  std::vector<std::string> parts;  // the question, then the answers
  std::string where;               // the variables' values, such as "a = 2..9, b = 4..9"
  std::string hint;
  std::string say;    // read aloud instead of the question
  std::string place;  // file and line
};

// Splits the text at every separator that isn't inside brackets or quotes, and trims the pieces.
std::vector<std::string> SplitOutsideBrackets(std::string_view text, char separator);

// Makes the rule's questions, small numbers first. Skips those that are already in `made`, and adds the new ones to it.
// The same rule always makes the same questions.
std::vector<CurriculumQuestion> MakeQuestions(const QuestionRule& rule, const Names& names,
                                              std::set<std::string>& made);

// Returns all combinations of values for clauses such as "a = 1..3, b = [x, y]".
std::vector<Names> EveryValue(const std::string& clauses);
