#include "DataFixture.h"
#include "data/records/AssessmentParameters.h"
#include "engine/values/JsonRecords.h"
#include "state/FeatureFlags.h"

TEST(AssessmentParametersTest, ADocumentReplacesOnlyWhatItNames) {
  auto text = Files::Read("tests/support/content/tuning/AssessmentParametersMaths.json").value();
  auto parameters = FromJson<AssessmentParameters>(Json::Parse(text));
  EXPECT_EQ(parameters.iterationStepSizes, (std::vector{Decimal(2.5)})) << "a list replaces the list";
  EXPECT_TRUE(parameters.iterationCountThresholds.empty());
  EXPECT_EQ(parameters.ra1, *Decimal::Parse("4.45"));
  EXPECT_EQ(parameters.lowestPerformance.size(), 5u);
}

class FeatureFlagsTest : public DataFixture {};

TEST_F(FeatureFlagsTest, TheDocumentRemembersThem) {
  CurrentStateManager::currentState = Json::Object();
  FeatureFlags::SetChristmasFeaturesEnabled(false);
  Json universal = CurrentStateManager::currentState["universal"];
  EXPECT_FALSE(FeatureFlags::ChristmasFeaturesEnabled());
  EXPECT_FALSE(universal.Get("christmasFeaturesEnabled", true));
  EXPECT_GT(universal.Get("saveTimestampUnix", int64_t{0}), 0);
  FeatureFlags::SetChristmasFeaturesEnabled(true);

  FeatureFlags::SetBadgesRedesignEnabled(false);
  EXPECT_FALSE(FeatureFlags::BadgesRedesignEnabled());
  BuildSettings::Instance->enableBadgeRedesign = true;
  EXPECT_TRUE(FeatureFlags::BadgesRedesignEnabled());
}
