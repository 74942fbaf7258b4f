// Turns a list of words into spelling questions.
#pragma once

#include <string>
#include <vector>

#include "Curriculum.h"

struct WordLine {
  std::string text, place;
  std::string hint;  // for a word that the hint of its concept does not fit
};

// Each line is a word, with what is known about it:
//   because                         the child builds or writes it
//   cat (kat, cet)                  the child picks the right spelling
//   jump + ed = jumped              the child changes the word
//   their: They took their coats.   the child writes it after hearing the sentence
//   style prefix: happy | un|dis    the row of any style; its question is the word
// A sentence may follow the other forms too. Every third word comes again at the end.
std::vector<CurriculumQuestion> MakeSpellingQuestions(const std::vector<WordLine>& lines, const std::string& hint);

// What the child writes: "jumped" of "jump + ed".
std::string SpelledWord(const CurriculumQuestion& question);
