#include "DataFixture.h"
#include "data/records/AssessmentParameters.h"
#include "engine/values/JsonRecords.h"

TEST(AssessmentParametersTest, DocumentOnlyOverridesTheValuesItContains) {
  const Json document = Json::Parse(R"({"iterationStepSizes": [2.5], "iterationCountThresholds": []})");
  const auto parameters = FromJson<AssessmentParameters>(document);
  EXPECT_EQ(parameters.iterationStepSizes, (std::vector{Decimal(2.5)})) << "a list replaces the whole default list";
  EXPECT_TRUE(parameters.iterationCountThresholds.empty());

  const AssessmentParameters defaults;
  EXPECT_EQ(parameters.ra1, defaults.ra1);
  EXPECT_EQ(parameters.lowestPerformance, defaults.lowestPerformance);
}
