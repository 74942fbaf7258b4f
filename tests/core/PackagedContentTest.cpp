#include <gtest/gtest.h>

#include "core/Util.h"
#include "core/colours/Themes.h"

// Nothing else notices a missing or misspelt document, because its reader simply uses zeros. If your code reads a new
// one, add it here with the products that have it. 0 means that all products share one document.
TEST(PackagedContent, HasEveryDocumentThatTheCodeReads) {
  struct {
    const char* name;
    std::vector<int> products;
  } documents[] = {
      {"AssessmentParameters", {1, 2, 4}}, {"AverageResponses", {1, 2, 4}},    {"MarkingParameters", {1, 2, 3, 4}},
      {"SampleQuestions", {1, 2, 3, 4}},   {"ThresholdParametersTables", {0}},
  };
  for (auto& [name, products] : documents) {
    for (int product : products) EXPECT_NO_THROW(Util::LoadJsonAsObjectTree(name, product)) << name << " " << product;
  }
  for (const char* theme : {"kelvramathsTheme", "kelvraenglishTheme", "kelvratablesTheme", "kelvraspellTheme"}) {
    EXPECT_TRUE(KelvraUIData::Load(theme)) << theme;
  }
}
