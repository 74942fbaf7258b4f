// Reads what children learn from the files in content/questions: concepts, with their questions in playing order.
#pragma once

#include <optional>
#include <string>
#include <vector>

struct CurriculumQuestion {
  std::string type, question, a, b, c, d, hint;
  std::string say;          // read aloud instead of the question, unless it's empty
  std::string place;        // file and line
  bool showsStory = false;  // true if it's next to the story from its concept's lesson
  bool operator==(const CurriculumQuestion&) const = default;
};

struct CurriculumConcept {
  int id = 0;
  std::string age;    // years, as in the file
  std::string title;  // for the child
  std::string about;  // for grown-ups
  std::string topic;  // title of its curriculum code, or empty if it has none
  std::vector<std::string> countries = {"eng"};
  std::vector<CurriculumQuestion> questions;
  std::string place;  // file and line where it begins
};

// Maths and English have a second row of concepts, for the ages between those of the first row. Their IDs are higher by
// this number.
constexpr int secondRow = 200;
inline bool IsInSecondRow(int conceptId) { return conceptId > 1000 && conceptId % 1000 > secondRow; }

enum class CurriculumProduct { Maths = 1, English, Tables, Spelling };

// Reads the product's files in the folder: "maths/year-1.txt" and so on, or the single file "tables.txt". If a line
// can't be read, throws an error with its file and line.
std::vector<CurriculumConcept> ReadCurriculum(const std::string& folder, CurriculumProduct product);
std::vector<CurriculumConcept> ReadConceptFile(const std::string& file, CurriculumProduct product);

// How many of a concept's questions New This Week asks right after the lesson. It takes the first ones.
constexpr size_t questionsOfLesson = 10;

// Returns the number of the question that the placement test asks about each concept, or null if the product has no
// test. The app has the same numbers in AssessmentSearch.cpp.
std::optional<size_t> PlacementNumber(CurriculumProduct product);
