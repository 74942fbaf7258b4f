// The rows of a content database as the builder fills them. Tables and columns are the ones that the app reads.
#pragma once

#include <optional>
#include <string>

#include "engine/storage/Table.h"

inline constexpr const char* contentUpdateTime = "2025-11-20 10:00:00";   // later times would hide updates from the app

struct ContentQuestionRow {
  int64_t id = 0;
  int32_t concept_id = 0, question_number = 0;
  std::string question, question_type, a, b, c, d;
  int32_t show_hide = 0;
  std::string hint, updated_at = contentUpdateTime;
  RECORD(id, concept_id, question_number, question, question_type, a, b, c, d, show_hide, hint, updated_at)
  TABLE("Question", PrimaryKey(&ContentQuestionRow::id),
        NotNull(&ContentQuestionRow::concept_id, &ContentQuestionRow::question_number, &ContentQuestionRow::question),
        Indexed(&ContentQuestionRow::concept_id))
};

struct ContentConceptRow {
  int32_t id = 0;
  std::optional<int32_t> concept_number;
  std::optional<double> kelvra_age;
  std::string title;
  int32_t type_id = 1;
  std::string description, explanation, audio, performance_descriptor, updated_at = contentUpdateTime;
  RECORD(id, concept_number, kelvra_age, title, type_id, description, explanation, audio, performance_descriptor,
         updated_at)
  TABLE("Concept", PrimaryKey(&ContentConceptRow::id), NotNull(&ContentConceptRow::title, &ContentConceptRow::type_id),
        Indexed(&ContentConceptRow::concept_number))
};

struct ContentConceptCountryRow {
  int32_t id = 0, country_id = 0, concept_id = 0;
  std::string updated_at = contentUpdateTime;
  RECORD(id, country_id, concept_id, updated_at)
  TABLE("ConceptToCountry", AutomaticKey(&ContentConceptCountryRow::id),
        NotNull(&ContentConceptCountryRow::country_id, &ContentConceptCountryRow::concept_id),
        Indexed(&ContentConceptCountryRow::country_id, &ContentConceptCountryRow::concept_id))
};

struct ContentCountryRow {
  int32_t id = 0;
  std::string country_code, country, updated_at = contentUpdateTime;
  RECORD(id, country_code, country, updated_at)
  TABLE("Country", PrimaryKey(&ContentCountryRow::id),
        NotNull(&ContentCountryRow::country_code, &ContentCountryRow::country))
};

// Assignments come from the backend; the packaged table is empty.
struct ContentAssignmentRow {
  int32_t id = 0, concept_id = 0, user_id = 0, completed = 0, modified_by = 0;
  std::string date_to_show;
  std::optional<int32_t> set_by_type_id;
  std::string updated_at;
  std::optional<bool> question_only;
  RECORD(id, concept_id, user_id, completed, modified_by, date_to_show, set_by_type_id, updated_at, question_only)
  TABLE("AddedExtra", PrimaryKey(&ContentAssignmentRow::id),
        NotNull(&ContentAssignmentRow::concept_id, &ContentAssignmentRow::user_id, &ContentAssignmentRow::completed,
                &ContentAssignmentRow::modified_by, &ContentAssignmentRow::date_to_show),
        Indexed(&ContentAssignmentRow::concept_id, &ContentAssignmentRow::user_id))
};

struct ContentCodeRow {
  int32_t id = 0;
  std::string code, title, updated_at = contentUpdateTime;
  RECORD(id, code, title, updated_at)
  TABLE("ARE", PrimaryKey(&ContentCodeRow::id))
};

struct ContentCodeConceptRow {
  int32_t id = 0, are_id = 0, concept_id = 0;
  std::string updated_at = contentUpdateTime;
  RECORD(id, are_id, concept_id, updated_at)
  TABLE("AREToConcept", PrimaryKey(&ContentCodeConceptRow::id),
        Indexed(&ContentCodeConceptRow::are_id, &ContentCodeConceptRow::concept_id))
};

struct ContentCodeCountryRow {
  int32_t id = 0, are_id = 0, country_id = 0;
  std::string updated_at = contentUpdateTime;
  RECORD(id, are_id, country_id, updated_at)
  TABLE("AREToCountry", PrimaryKey(&ContentCodeCountryRow::id),
        Indexed(&ContentCodeCountryRow::are_id, &ContentCodeCountryRow::country_id))
};
