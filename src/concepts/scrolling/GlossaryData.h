// The words that a product's lessons explain when the child taps them.
#pragma once

#include <string>
#include <vector>

#include "engine/values/Members.h"

struct GlossaryData {
  struct GlossaryTerm {
    std::string term, definition, spokenDefinition, image;
    std::string keyStages;  // "KS1", "KS2", "KS1, KS2" or "ALL"; if blank, "ALL"
    RECORD(term, definition, spokenDefinition, image, keyStages)
  };

  std::vector<GlossaryTerm> data;
  RECORD(data)
};
