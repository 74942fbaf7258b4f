// A file of questions or lessons as a sheet for a second reader, who answers without seeing the key.
#pragma once

#include <string>
#include <vector>

#include "tools/content/LineReader.h"
#include "tools/content/curriculum/Curriculum.h"

struct SheetTask {
  std::string name;   // "1004.12", "1004 task 2"
  std::string place;  // file and line
  std::string question;
  std::vector<std::string> options;  // mixed
  std::vector<std::string> keys;     // any of them is right; options go by letter, "B" or "C A B"
  bool anyOrder = false;             // of the letters
  bool marksCount = false;           // capitals and commas too
  std::string above;                 // what the lesson shows before it, a line each
};

// Every hand-written question, and three of each rule. In spelling those that can be answered without hearing them.
std::vector<SheetTask> TasksOfQuestions(CurriculumProduct product, const std::vector<CurriculumConcept>& concepts);
std::vector<SheetTask> TasksOfLessons(const SourceLines& lines);
// By the file's folder.
std::vector<SheetTask> TasksOfFile(const std::string& file);

std::string PrintSheet(const std::vector<SheetTask>& tasks);
// One line for each answer of a filled sheet that is missing or not the key.
std::vector<std::string> CompareSheet(const std::vector<SheetTask>& tasks, const std::string& filled);
