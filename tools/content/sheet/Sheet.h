// Prints a file of questions or lessons as a sheet for a second reader, who answers without seeing the answer key.
#pragma once

#include <string>
#include <vector>

#include "tools/content/LineReader.h"
#include "tools/content/curriculum/Curriculum.h"

struct SheetTask {
  std::string name;   // "1004.12", "1004 task 2"
  std::string place;  // file and line
  std::string question;
  std::vector<std::string> options;  // shuffled
  std::vector<std::string> keys;     // the accepted answers; for options, their letters: "B" or "C A B"
  bool anyOrder = false;             // the letters, words or numbers can be in any order
  bool isExactText = false;          // capitals and commas matter
  std::string above;                 // what the lesson shows before the task, line by line
};

// Returns every hand-written question, and three for each rule. For spelling, returns only those that can be answered
// without hearing the word.
std::vector<SheetTask> TasksOfQuestions(CurriculumProduct product, const std::vector<CurriculumConcept>& concepts);
std::vector<SheetTask> TasksOfLessons(const SourceLines& lines);
// Returns the tasks in a file of lessons or questions. The file's folder shows which it is, and for which product.
std::vector<SheetTask> TasksOfFile(const std::string& file);

std::string PrintSheet(const std::vector<SheetTask>& tasks);
// Returns a line for each answer on the filled-in sheet that is missing, or doesn't match the key.
std::vector<std::string> CompareSheet(const std::vector<SheetTask>& tasks, const std::string& filled);
