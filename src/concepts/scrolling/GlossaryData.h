// The words that the lessons of one product explain at a tap.
#pragma once

#include <string>
#include <vector>

#include "engine/values/Members.h"

struct GlossaryData {
  struct GlossaryTerm {
    std::string term, definition, spokenDefinition, image;
    std::string keyStages;  // "KS1", "KS2", "KS1, KS2" or "ALL"; blank is "ALL"
    RECORD(term, definition, spokenDefinition, image, keyStages)
  };

  std::vector<GlossaryTerm> data;
  RECORD(data)
};
