// A curriculum code such as "Y4.1", and the concepts and countries it belongs to.
#pragma once

#include <string>

#include "engine/storage/Table.h"

struct ARE {
  int32_t id = 0;
  std::string code, title, updated_at;

  RECORD(id, code, title, updated_at)
  TABLE("ARE", PrimaryKey(&ARE::id))
};

struct AREToConcept {
  int32_t id = 0, are_id = 0, concept_id = 0;
  std::string updated_at;

  RECORD(id, are_id, concept_id, updated_at)
  TABLE("AREToConcept", PrimaryKey(&AREToConcept::id), Indexed(&AREToConcept::are_id, &AREToConcept::concept_id))
};

struct AREToCountry {
  int32_t id = 0, are_id = 0, country_id = 0;
  std::string updated_at;

  RECORD(id, are_id, country_id, updated_at)
  TABLE("AREToCountry", PrimaryKey(&AREToCountry::id), Indexed(&AREToCountry::are_id, &AREToCountry::country_id))
};
