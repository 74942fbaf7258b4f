// A lesson as it stands in its file: the head, and lines with what is indented below them. What the lines mean is the
// matter of the lesson's form (LessonForms.h). content/lessons/README.md explains all of it to writers.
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
  // Throws the ContentError "maths.txt:12: PROBLEM. A line that would be right: EXAMPLE"
  [[noreturn]] void Fail(std::string_view problem, std::string_view example) const;
};

// "set KEY: value", "set layout KEY: value", "set frame 2 KEY: value", "set 2 KEY: value"
struct Setting {
  Place place;
  std::string target;  // "layout", "frame", "lesson", "event" … or empty
  int number = 0;      // from 1; 0 without one
  std::string key, value;
};

struct IndentedLine {
  Place place;
  std::string word;   // "hint" of "hint: Count on.", in small letters; empty without a colon
  std::string text;   // after the colon
  std::string whole;  // as written
};

struct LessonLine {
  Place place;
  std::string whole;  // as written, without spare blanks
  std::vector<IndentedLine> indented;
  std::vector<Setting> settings;

  // The texts of the indented lines with this word, such as all hints.
  std::vector<std::string> Below(std::string_view word) const;
  // What "say:" gives, or else `text`, as it is spoken.
  std::string Spoken(const std::string& text) const;
  // Fails for an indented line with another word.
  void AllowBelow(std::initializer_list<std::string_view> words) const;
};

struct Lesson {
  Place place;
  int id = 0;
  std::string name;  // of a sample; else the id
  std::string title;
  CurriculumProduct product = CurriculumProduct::Maths;
  std::string yearTag;  // "EYFS", "Y1" to "Y6", "KS3"; a sample has none
  std::string form;     // "scrolling" or "paged"
  std::vector<LessonLine> lines;

  bool IsSample() const { return name != std::to_string(id); }
};

// What a lesson takes from its concept.
struct LessonConcept {
  CurriculumProduct product;
  std::string title;
  int schoolYear = 0;
  std::string storyQuestion = {};  // the place of a question that shows the lesson's story
};
using LessonConcepts = std::map<int, LessonConcept>;

// Reads file after file. Samples get their ids in that order.
class LessonReader {
 public:
  explicit LessonReader(LessonConcepts concepts = {}) : concepts(std::move(concepts)) {}

  // The lines of one file. Throws a ContentError that names all wrong ones.
  void Read(const SourceLines& lines);

  std::vector<Lesson> lessons;

 private:
  void ReadLine(const SourceLine& line);
  bool ReadHead(const Place& place, const std::string& line);
  void Begin(Lesson lesson, bool paged);

  LessonConcepts concepts;
  int nextSample = 9001;
  bool hasHead = false;  // in this file
};

// "a | b |c" gives a, b and c.
std::vector<std::string> SplitAt(std::string_view text, std::string_view separator = "|");
std::string SmallLetters(std::string text);

}  // namespace lessons
