#include "StateFixture.h"
#include "state/FeatureFlags.h"

class FeatureFlagsTest : public StateFixture {};

TEST_F(FeatureFlagsTest, AreStoredInTheDocument) {
  CurrentStateManager::currentState = Json::Object();
  FeatureFlags::SetChristmasFeaturesEnabled(false);
  Json universal = CurrentStateManager::currentState["universal"];
  EXPECT_FALSE(FeatureFlags::ChristmasFeaturesEnabled());
  EXPECT_FALSE(universal.Get("christmasFeaturesEnabled", true));
  EXPECT_GT(universal.Get("saveTimestampUnix", int64_t{0}), 0);
  FeatureFlags::SetChristmasFeaturesEnabled(true);
}

TEST_F(FeatureFlagsTest, ABuildSettingTurnsTheNewBadgesOn) {
  FeatureFlags::SetBadgesRedesignEnabled(false);
  EXPECT_FALSE(FeatureFlags::BadgesRedesignEnabled());
  BuildSettings::Instance->enableBadgeRedesign = true;
  EXPECT_TRUE(FeatureFlags::BadgesRedesignEnabled());
}
