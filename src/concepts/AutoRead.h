// Decides whether lessons, questions and hints are read aloud without a tap on their speaker.
#pragma once

#include <optional>

#include "state/document/CurrentStateManager.h"

// Returns the choice made in the settings, or without one, true for younger children.
inline bool IsAutoReadOn() {
  constexpr int readingAge = 9;  // in years
  const auto chosenInSettings = CurrentStateManager::GetJsonPropertyAs<std::optional<bool>>(StateKeys::autoRead);
  const bool isLearningToRead = CurrentStateManager::GetActualAge() < readingAge;
  return chosenInSettings.value_or(isLearningToRead);
}
