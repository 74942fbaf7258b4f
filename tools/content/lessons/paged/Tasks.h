// What all tasks of a paged lesson have: a question, its answers, a star for the right one, and a hint after a mistake.
#pragma once

#include "PagedPage.h"

namespace lessons::paged {

using Texts = std::vector<std::string>;

void AddQuestion(const WordLine& line, PagedPage& page);  // the line's first field
Texts AnswersOf(const WordLine& line);                    // all other fields
void NeedDifferent(const Texts& texts);                   // throws if two are the same
// Returns the label for something that can't show bold text. Throws if it has a picture.
std::string PlainLabel(const std::string& written);

// Adds what happens after a wrong answer. Returns the tag that triggers it.
std::string AddMistake(const WordLine& line, PagedPage& page, const std::string& number);
// Adds what happens after a right answer: the child earns a star, and the element with the tag `shownTag` appears, if
// there is one. Returns the tag that triggers this.
std::string AddStar(const WordLine& line, PagedPage& page, const std::string& number, const std::string& shownTag = "");

}  // namespace lessons::paged
