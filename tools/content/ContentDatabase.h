// Writes a product's content database from its curriculum.
#pragma once

#include <filesystem>
#include <vector>

#include "ContentRows.h"
#include "Curriculum.h"

struct ContentRows {
  std::vector<ContentQuestionRow> questions;
  std::vector<ContentConceptRow> concepts;
  std::vector<ContentConceptCountryRow> conceptCountries;
  std::vector<ContentCountryRow> countries;
  std::vector<ContentCodeRow> codes;
  std::vector<ContentCodeConceptRow> codeConcepts;
  std::vector<ContentCodeCountryRow> codeCountries;
};

ContentRows MakeContentRows(const std::vector<CurriculumConcept>& concepts);

// "questionsMaths.db" and so on.
std::string ContentDatabaseName(CurriculumProduct product);

// Replaces the file. The same rows give the same bytes.
void WriteContentDatabase(const std::filesystem::path& file, const ContentRows& rows);

// The school year of a concept's age: 1 for age 5, 0 for the reception class.
int SchoolYear(const CurriculumConcept& learned);
