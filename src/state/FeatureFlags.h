// Features that the backend can turn on and off. The child's document stores them for when the app is offline.
#pragma once

namespace FeatureFlags {

inline constexpr char badgeRedesignPropertyName[] = "badgesRedesignEnabled";
inline constexpr char streakSaverPropertyName[] = "streakSaverEnabled";
inline constexpr char christmasFeaturesPropertyName[] = "christmasFeaturesEnabled";

bool BadgesRedesignEnabled();  // can also be enabled in the build settings
bool StreakSaverEnabled();
bool ChristmasFeaturesEnabled();

void SetBadgesRedesignEnabled(bool on);
void SetStreakSaverEnabled(bool on);
void SetChristmasFeaturesEnabled(bool on);

}  // namespace FeatureFlags
