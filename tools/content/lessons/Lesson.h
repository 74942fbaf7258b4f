// A lesson as written in its file: its head, then lines with others indented below them. What the lines mean depends on
// the lesson's form (LessonForms.h). content/lessons/README.md explains it all to writers.
#pragma once

#include <functional>
#include <map>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "tools/content/LineReader.h"
#include "tools/content/curriculum/Curriculum.h"

namespace lessons {

struct Place {
  std::string file;
  int line = 0;

  std::string Name() const { return file + ":" + std::to_string(line); }
  // Throws the ContentError "maths.txt:12: PROBLEM. Example of a correct line: EXAMPLE"
  [[noreturn]] void Fail(std::string_view problem, std::string_view example) const;
};

// A line such as "set KEY: value", "set layout KEY: value", "set frame 2 KEY: value" or "set 2 KEY: value".
struct Setting {
  Place place;
  std::string target;  // "layout", "frame", "lesson", "event" … or empty
  int number = 0;      // counts from 1; 0 if there's none
  std::string key, value;

  // Returns true for "set KEY: value", which is for the main record that the line above has added.
  bool IsForMainRecord() const { return target.empty() && number == 0; }
};

struct IndentedLine {
  Place place;
  std::string word;   // "hint" in "hint: Count on.", in lower case; empty if there's no colon
  std::string text;   // after the colon
  std::string whole;  // as written
};

struct LessonLine {
  Place place;
  std::string whole;  // as written, without extra spaces
  std::vector<IndentedLine> indented;
  std::vector<Setting> settings;

  // Returns the text of each indented line with this word, such as all hints.
  std::vector<std::string> Below(std::string_view word) const;
  // Returns what the voice reads: the indented text after "say:", or else `text`.
  std::string Spoken(const std::string& text) const;
  // Throws if an indented line has another word.
  void AllowBelow(std::initializer_list<std::string_view> words) const;
};

struct Lesson {
  Place place;
  int id = 0;
  std::string name;  // the name of a sample, or else the ID
  std::string title;
  CurriculumProduct product = CurriculumProduct::Maths;
  std::string yearTag;  // "EYFS", "Y1" to "Y6", "KS3"; empty for a sample
  std::string form;     // "scrolling" or "paged"
  std::vector<LessonLine> lines;
};

// What a lesson needs to know about its concept.
struct LessonConcept {
  CurriculumProduct product;
  std::string title;
  int schoolYear = 0;
  std::string storyQuestion = {};  // file and line of a question that shows the lesson's story
};
using LessonConcepts = std::map<int, LessonConcept>;

// Reads one file after another. Samples get their IDs in the order in which they are read.
class LessonReader {
 public:
  explicit LessonReader(LessonConcepts concepts = {}) : concepts(std::move(concepts)) {}

  // Reads the lines of one file. Throws a ContentError that lists all invalid lines.
  void Read(const SourceLines& lines);

  std::vector<Lesson> lessons;

 private:
  void ReadLine(const SourceLine& line);
  bool TryReadHead(const Place& place, const std::string& line);  // returns false if the line isn't a heading
  Lesson LessonOfConcept(const Place& place, int id) const;
  void Begin(Lesson lesson, bool paged);

  LessonConcepts concepts;
  int nextSampleId = 9001;  // above the IDs of all concepts
  bool hasHead = false;     // true once the current file has had a lesson's heading
};

// "a | b |c" gives a, b and c.
std::vector<std::string> SplitAt(std::string_view text, std::string_view separator = "|");
std::string SmallLetters(std::string text);

}  // namespace lessons
