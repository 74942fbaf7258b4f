// Checks that each product's concepts are complete and varied, and that their answers can't be guessed.
#pragma once

#include <set>
#include <string>
#include <vector>

#include "tools/content/LineReader.h"
#include "tools/content/curriculum/Curriculum.h"

// What must be taught by the end of a school year.
struct StatutoryList {
  CurriculumProduct product;
  int year;
  std::vector<std::string> entries;
  std::string place;
};
// Reads lines such as "spelling 1: the, a, do".
std::vector<StatutoryList> ReadStatutoryLists(const SourceLines& lines);

// What the concepts are checked against.
struct CurriculumDemands {
  std::set<std::string> dictionary;
  std::vector<StatutoryList> statutory;
  std::set<int> lessons;  // IDs of the concepts that have a lesson
};

// Ten questions that a child gets in a row need at least this many wordings.
constexpr size_t minWordings = 5;

void CheckHeads(CurriculumProduct product, const std::vector<CurriculumConcept>& concepts, Problems& problems);
void CheckConcept(CurriculumProduct product, const CurriculumConcept& learned, const CurriculumDemands& demands,
                  Problems& problems);
// Returns the wording of each question. All questions that come from the same rule have the same wording.
std::vector<std::string> Wordings(const std::vector<CurriculumQuestion>& questions);
void CheckAnswersCannotBeGuessed(CurriculumProduct product, const std::vector<CurriculumConcept>& concepts,
                                 Problems& problems);
void CheckStatutory(CurriculumProduct product, const std::vector<CurriculumConcept>& concepts,
                    const CurriculumDemands& demands, Problems& problems);
void CheckWordsComeTwiceAtMost(const std::vector<CurriculumConcept>& concepts, Problems& problems);
// Takes the concepts of all products. `samples` has at least one row for each style.
void CheckStylesAreUsed(const std::vector<CurriculumConcept>& concepts, const std::vector<CurriculumQuestion>& samples,
                        Problems& problems);
