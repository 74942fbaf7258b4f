// One question line of the files: either a single question or a rule that makes several.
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
  bool placement = false;          // this question also finds the level of a new child
  bool story = false;              // the last page of the lesson stands beside it
  std::string kind;                // number, choice, true, …
  std::string styleCode;           // in place of a kind: the parts are the fields of its row
  std::vector<std::string> parts;  // the question, then the answers
  std::string where;               // what the letters may stand for
  std::string hint;
  std::string say;    // is read aloud in place of the question
  std::string place;  // file and line
};

// Splits at a separator that stands outside brackets and quotes, and trims the pieces.
std::vector<std::string> SplitOutside(std::string_view text, char separator);

// Makes the rule's questions, small numbers first, none that "made" already names. The same every time.
std::vector<CurriculumQuestion> MakeQuestions(const QuestionRule& rule, const Names& names,
                                              std::set<std::string>& made);

// All values that "for a = 1..3, b = [x, y]" gives, one after the other.
std::vector<Names> EveryValue(const std::string& clauses);
