#include "DataFixture.h"
#include "data/records/AssessmentParameters.h"
#include "engine/values/JsonRecords.h"

TEST(AssessmentParametersTest, DocumentOnlyOverridesTheValuesItContains) {
  auto text = Files::Read("tests/support/content/tuning/AssessmentParametersMaths.json").value();
  auto parameters = FromJson<AssessmentParameters>(Json::Parse(text));
  EXPECT_EQ(parameters.iterationStepSizes, (std::vector{Decimal(2.5)})) << "a list replaces the list";
  EXPECT_TRUE(parameters.iterationCountThresholds.empty());
  EXPECT_EQ(parameters.ra1, *Decimal::Parse("4.45"));
  EXPECT_EQ(parameters.lowestPerformance.size(), 5u);
}
