// More keys of the child's document, for the rewards and the reward worlds.
#pragma once

#include "state/document/StateKeys.h"

namespace StateKeys {

inline constexpr StateKey<std::vector<Json>> rewards{"rewards", "versioned"};
inline constexpr StateKey<int> rewardNumber{"rewardNumber", "versioned"};
inline constexpr StateKey<std::vector<std::string>> consumablesPurchased{"consumablesPurchased", "versioned"};
inline constexpr StateKey<bool> jukeboxOwned{"jukeboxOwned", "versioned"};
inline constexpr StateKey<int> dayJukeboxActivated{"dayJukeboxActivated", "versioned"};
inline constexpr StateKey<Json> songsOwned{"songsOwned", "versioned"};
inline constexpr StateKey<std::string> currentWizard{"currentWizard", "spell"};
inline constexpr StateKey<std::string> potionForPurchase{"potionForPurchase", "spell"};

}  // namespace StateKeys
