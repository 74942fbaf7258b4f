// More keys of the child's document, for the rewards and the reward worlds.
#pragma once

#include "state/document/StateKeys.h"

namespace StateKeys {

inline constexpr StateKey<std::vector<Json>> rewards{"rewards", productSection};
inline constexpr StateKey<int> rewardNumber{"rewardNumber", productSection};
inline constexpr StateKey<std::vector<std::string>> consumablesPurchased{"consumablesPurchased", productSection};
inline constexpr StateKey<bool> jukeboxOwned{"jukeboxOwned", productSection};
inline constexpr StateKey<int> dayJukeboxActivated{"dayJukeboxActivated", productSection};
inline constexpr StateKey<Json> songsOwned{"songsOwned", productSection};
inline constexpr StateKey<std::string> currentWizard{"currentWizard", "spell"};
inline constexpr StateKey<std::string> potionForPurchase{"potionForPurchase", "spell"};

}  // namespace StateKeys
