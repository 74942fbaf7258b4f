// What the children learn, read from the files in content/questions: concepts with their questions in playing order.
#pragma once

#include <string>
#include <vector>

struct CurriculumQuestion {
  std::string type, question, a, b, c, d, hint;
  std::string say;          // is read aloud in place of the question; empty: the question
  std::string place;        // file and line
  bool showsStory = false;  // of its concept's lesson
  bool operator==(const CurriculumQuestion&) const = default;
};

struct CurriculumConcept {
  int id = 0;
  std::string age;    // years, as in the file
  std::string title;  // for the child
  std::string about;  // for the grown-up
  std::string topic;  // title of its curriculum code; empty: it has none
  std::vector<std::string> countries = {"eng"};
  std::vector<CurriculumQuestion> questions;
  std::string place;  // file and line of its head
};

// In maths and english a second row of concepts stands between those of the first. Their ids are this much higher.
constexpr int secondRow = 200;
inline bool IsInSecondRow(int conceptId) { return conceptId > 1000 && conceptId % 1000 > secondRow; }

enum class CurriculumProduct { Maths = 1, English, Tables, Spelling };

// Reads the product's files in the folder: "maths/year-1.txt" and so on, or the single "tables.txt". Throws with file
// and line when one cannot be understood.
std::vector<CurriculumConcept> ReadCurriculum(const std::string& folder, CurriculumProduct product);
std::vector<CurriculumConcept> ReadConceptFile(const std::string& file, CurriculumProduct product);

// A concept's first ones, which New This Week asks right after the lesson.
constexpr size_t questionsOfLesson = 10;

// The question of a concept by which a new child's level is found; 0: none.
size_t PlacementNumber(CurriculumProduct product);
