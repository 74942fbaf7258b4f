// The words of a form of lesson. Each registers in the file of its family, for the class that gathers the form's page:
//
//   void AddChoice(const WordLine& line, ScrollingPage& page) {
//     line.NeedFields(3, 7);
//     if (…) throw std::runtime_error("two options are the same");   // file, line and the example are added
//   }
//   LESSON_WORD(ScrollingPage, AddChoice, "choice: Which is even? | 8 | 5 | 3")
//
// The word is what stands before the colon of its example. An example without a colon is a word that stands alone in
// its line: "your turn". All other lines are text, and go to the function of LESSON_TEXT.
#pragma once

#include <map>

#include "Lesson.h"

namespace lessons {

// A line, cut into its word and its fields.
struct WordLine : LessonLine {
  std::string word;                 // in small letters; empty for a text
  std::string text;                 // after the colon
  std::vector<std::string> fields;  // the same, parted at the bars

  // Throws unless there are this many, and none is empty.
  void NeedFields(size_t least, size_t most) const;
};

struct WordExamples {
  std::map<std::string, std::string> byWord;

  std::string Add(const std::string& example);  // gives its word
  // Fails for what looks like a task and has an unknown word.
  WordLine Cut(const LessonLine& line) const;
  // Whatever `work` throws gets the line's place and example.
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

  // Puts the line on the page.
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
