// Features that the backend switches. The child's document remembers them for days without a connection.
#pragma once

namespace FeatureFlags {

inline constexpr char badgeRedesignPropertyName[] = "badgesRedesignEnabled";
inline constexpr char streakSaverPropertyName[] = "streakSaverEnabled";
inline constexpr char christmasFeaturesPropertyName[] = "christmasFeaturesEnabled";

bool BadgesRedesignEnabled();  // or by the build's settings
bool StreakSaverEnabled();
bool ChristmasFeaturesEnabled();

void SetBadgesRedesignEnabled(bool on);
void SetStreakSaverEnabled(bool on);
void SetChristmasFeaturesEnabled(bool on);

}  // namespace FeatureFlags
