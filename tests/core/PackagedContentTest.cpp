#include <gtest/gtest.h>

#include "core/Constants.h"
#include "core/Util.h"
#include "core/colours/Themes.h"

// Nothing else notices a missing or misspelt document, because its reader simply uses zeros. If your code reads a new
// one, add it here with the products that have it.
TEST(PackagedContent, HasEveryDocumentThatTheCodeReads) {
  using enum Constants::Product;
  constexpr int all = 0;  // they share one document
  struct {
    const char* name;
    std::vector<int> products;
  } documents[] = {
      {"AssessmentParameters", {MATHS, ENGLISH, SPELL}},
      {"AverageResponses", {MATHS, ENGLISH, SPELL}},
      {"MarkingParameters", {MATHS, ENGLISH, TABLES, SPELL}},
      {"SampleQuestions", {MATHS, ENGLISH, TABLES, SPELL}},
      {"ThresholdParametersTables", {all}},
  };
  for (auto& [name, products] : documents) {
    for (int product : products) EXPECT_NO_THROW(Util::LoadJsonAsObjectTree(name, product)) << name << " " << product;
  }
  for (const char* theme : {"kelvramathsTheme", "kelvraenglishTheme", "kelvratablesTheme", "kelvraspellTheme"}) {
    EXPECT_TRUE(KelvraUIData::Load(theme)) << theme;
  }
}
