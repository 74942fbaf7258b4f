// Countries, and the concepts that they offer. Country 1 is the default, and countries with few concepts get more from
// it.
#pragma once

#include <string>

#include "engine/storage/Table.h"

struct Country {
  int32_t id = 0;
  std::string country_code;  // "eng", as in the child's document
  std::string country, updated_at;

  RECORD(id, country_code, country, updated_at)
  TABLE("Country", PrimaryKey(&Country::id), NotNull(&Country::country_code, &Country::country))
};

struct ConceptToCountry {
  int32_t id = 0;  // always assigned by this device's database
  int32_t country_id = 0, concept_id = 0;
  std::string updated_at;

  RECORD(id, country_id, concept_id, updated_at)
  TABLE("ConceptToCountry", AutoIncrementKey(&ConceptToCountry::id),
        NotNull(&ConceptToCountry::country_id, &ConceptToCountry::concept_id),
        Indexed(&ConceptToCountry::country_id, &ConceptToCountry::concept_id))
};
