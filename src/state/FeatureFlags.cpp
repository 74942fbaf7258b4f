#include "state/FeatureFlags.h"

#include "core/BuildSettings.h"
#include "state/document/CurrentStateManager.h"

namespace {
bool badgesRedesignEnabled = false, streakSaverEnabled = false, christmasFeaturesEnabled = true;

void SetFeature(bool& flag, bool on, const char* name) {
  flag = on;
  CurrentStateManager::SetJsonProperty(name, on, "universal");
}
}  // namespace

namespace FeatureFlags {

bool BadgesRedesignEnabled() { return badgesRedesignEnabled || BuildSettings::Instance->enableBadgeRedesign; }
bool StreakSaverEnabled() { return streakSaverEnabled; }
bool ChristmasFeaturesEnabled() { return christmasFeaturesEnabled; }

void SetBadgesRedesignEnabled(bool on) { SetFeature(badgesRedesignEnabled, on, badgeRedesignPropertyName); }
void SetStreakSaverEnabled(bool on) { SetFeature(streakSaverEnabled, on, streakSaverPropertyName); }
void SetChristmasFeaturesEnabled(bool on) { SetFeature(christmasFeaturesEnabled, on, christmasFeaturesPropertyName); }

}  // namespace FeatureFlags
