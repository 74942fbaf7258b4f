// Turns a list of words into spelling questions.
#pragma once

#include <string>
#include <vector>

#include "Curriculum.h"

struct WordLine {
  std::string text, place;
  std::string hint;  // replaces the concept's hint
};

// Makes questions from lines such as these:
//   because                         the child builds or writes it
//   hat [I wear a hat.]             the same, but the child also hears the sentence
//   cat (kat, cet)                  the child picks the right spelling
//   jump + ed = jumped              the child changes the word
//   their: They took their coats.   the child writes it after hearing the sentence
//   style prefix: happy | un|dis    the row of any style; its question is the word
// Changed and chosen words can also be followed by a colon and a sentence. Every third word is asked again at the end.
std::vector<CurriculumQuestion> MakeSpellingQuestions(const std::vector<WordLine>& lines, const std::string& hint);

// Returns the word that the child writes, such as "jumped" for "jump + ed".
std::string SpelledWord(const CurriculumQuestion& question);
