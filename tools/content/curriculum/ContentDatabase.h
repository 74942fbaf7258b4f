// Writes a product's content database from its curriculum.
#pragma once

#include <filesystem>
#include <vector>

#include "Curriculum.h"
#include "data/records/AddedExtra.h"
#include "data/records/Country.h"

struct ContentRows {
  std::vector<Question> questions;
  std::vector<Concept> concepts;
  std::vector<ConceptToCountry> conceptCountries;
  std::vector<Country> countries;
  std::vector<ARE> codes;
  std::vector<AREToConcept> codeConcepts;
  std::vector<AREToCountry> codeCountries;
};

ContentRows MakeContentRows(const std::vector<CurriculumConcept>& concepts);

// Returns 1067031 for question 31 of concept 1067.
int64_t QuestionId(int conceptId, int number);

// Returns "questionsMaths.db" and so on.
std::string ContentDatabaseName(CurriculumProduct product);

// Replaces the file. The same rows always give an identical file.
void WriteContentDatabase(const std::filesystem::path& file, const ContentRows& rows);

// Returns the school year for the concept's age: 1 for age 5, 0 for the reception class.
int SchoolYear(const CurriculumConcept& learned);
