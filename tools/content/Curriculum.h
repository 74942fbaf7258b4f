// What the children learn, read from the files in content/questions: concepts with their questions in playing order.
#pragma once

#include <string>
#include <vector>

struct CurriculumQuestion {
  std::string type, question, a, b, c, d, hint;
  std::string place;  // file and line
  bool operator==(const CurriculumQuestion&) const = default;
};

struct CurriculumConcept {
  int id = 0;
  std::string age;    // years with one decimal, as in the file
  std::string title;  // for the child
  std::string about;  // for the grown-up
  std::string topic;  // title of its curriculum code; empty: it has none
  std::vector<std::string> countries = {"eng"};
  std::vector<CurriculumQuestion> questions;
};

enum class CurriculumProduct { Maths = 1, English, Tables, Spelling };

// Reads every file of the product in the folder. Throws with file and line when one cannot be understood.
std::vector<CurriculumConcept> ReadCurriculum(const std::string& folder, CurriculumProduct product);
