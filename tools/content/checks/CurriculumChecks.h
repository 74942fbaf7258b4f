// What can be counted in a product's concepts.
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
// Of lines such as "spelling 1: the, a, do".
std::vector<StatutoryList> ReadStatutoryLists(const SourceLines& lines);

// What the concepts are held against.
struct CurriculumDemands {
  std::set<std::string> dictionary;
  std::vector<StatutoryList> statutory;
  std::set<int> lessons;  // the concepts that have one
};

void CheckHeads(CurriculumProduct product, const std::vector<CurriculumConcept>& concepts, Problems& problems);
void CheckConcept(CurriculumProduct product, const CurriculumConcept& learned, const CurriculumDemands& demands,
                  Problems& problems);
// Of each question. All questions of a rule have one wording.
std::vector<std::string> Wordings(const std::vector<CurriculumQuestion>& questions);
void CheckAnswersCannotBeGuessed(CurriculumProduct product, const std::vector<CurriculumConcept>& concepts,
                                 Problems& problems);
void CheckStatutory(CurriculumProduct product, const std::vector<CurriculumConcept>& concepts,
                    const CurriculumDemands& demands, Problems& problems);
void CheckWordsComeTwiceAtMost(const std::vector<CurriculumConcept>& concepts, Problems& problems);
// Of the concepts of all products. `samples` has a row of each style.
void CheckStylesAreUsed(const std::vector<CurriculumConcept>& concepts, const std::vector<CurriculumQuestion>& samples,
                        Problems& problems);
