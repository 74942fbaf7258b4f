// A topic that children learn.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "data/records/ARE.h"
#include "data/records/Question.h"
#include "engine/values/Decimal.h"

struct Concept {
  int32_t id = 0;
  std::optional<int32_t> concept_number;
  std::optional<Decimal> kelvra_age;  // the learning age it is meant for; assignment-only concepts have none
  std::string title;                  // for the child
  int32_t type_id = 0;                // Constants::ConceptTypeId
  std::string description;            // for adults
  std::string explanation, audio, performance_descriptor, updated_at;

  // Not stored. Only some queries fill these in.
  std::vector<Question> questions;
  std::vector<ARE> ares;

  RECORD(id, concept_number, kelvra_age, title, type_id, description, explanation, audio, performance_descriptor,
         updated_at, questions, ares)
  TABLE("Concept", PrimaryKey(&Concept::id), NotNull(&Concept::title, &Concept::type_id),
        Indexed(&Concept::concept_number))
};
