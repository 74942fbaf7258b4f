// Registers the words that can start a lesson's lines, such as "choice". Each has a function that adds to the page:
//
//   void AddChoice(const WordLine& line, ScrollingPage& page) {
//     line.NeedFields(3, 7);
//     if (…) throw std::runtime_error("two options are the same");   // file, line and the example are added
//   }
//   LESSON_WORD(ScrollingPage, AddChoice, "choice: Which is even? | 8 | 5 | 3")
//
// The word is the part of the example before the colon. If the example has no colon, as in "your turn", the word is a
// line of its own. All other lines are text, and go to the function that is registered with LESSON_TEXT.
#pragma once

#include <map>

#include "Lesson.h"

namespace lessons {

// A line, split into its word and its fields.
struct WordLine : LessonLine {
  std::string word;                 // in lower case; empty for a line of text
  std::string text;                 // after the colon
  std::vector<std::string> fields;  // the text, split at the bars

  // Throws if there are fewer or more fields, or if one is empty.
  void NeedFields(size_t least, size_t most) const;
};

struct WordExamples {
  std::map<std::string, std::string> byWord;

  std::string Add(const std::string& example);  // returns its word
  // Splits the line into its word and fields. Throws if it looks like a task but has an unknown word.
  WordLine Cut(const LessonLine& line) const;
  // Runs `work`. If it throws, adds the line's place and a correct example to the message.
  void At(const WordLine& line, const std::function<void()>& work) const;
};

template <class Page>
class Words {
 public:
  using Function = void (*)(const WordLine&, Page&);

  static Words& All() {
    static Words words;
    return words;
  }
  bool Register(Function function, const std::string& example) {
    functions[examples.Add(example)] = function;
    return true;
  }
  bool RegisterText(Function function) {
    functions[""] = function;
    return true;
  }

  // Adds the line to the page.
  void Add(const WordLine& line, Page& page) const {
    examples.At(line, [&] { functions.at(line.word)(line, page); });
  }

  WordExamples examples;

 private:
  std::map<std::string, Function> functions;
};

}  // namespace lessons

#define LESSON_JOIN_NOW(a, b) a##b
#define LESSON_JOIN(a, b) LESSON_JOIN_NOW(a, b)
#define LESSON_WORD(Page, function, example)                                \
  [[maybe_unused]] static const bool LESSON_JOIN(lessonWord, __COUNTER__) = \
      lessons::Words<Page>::All().Register(function, example);
#define LESSON_TEXT(Page, function)                                         \
  [[maybe_unused]] static const bool LESSON_JOIN(lessonWord, __COUNTER__) = \
      lessons::Words<Page>::All().RegisterText(function);
