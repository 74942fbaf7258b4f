// Decides whether lessons, questions and hints are read aloud without a tap on their speaker.
#pragma once

#include <optional>

#include "state/document/CurrentStateManager.h"

inline bool IsLearningToRead() {
  constexpr int readingAge = 9;  // in years
  return CurrentStateManager::GetActualAge() < readingAge;
}

// Returns the choice made in the settings, or without one, true for younger children.
inline bool IsAutoReadOn() {
  const auto chosenInSettings = CurrentStateManager::GetJsonPropertyAs<std::optional<bool>>(StateKeys::autoRead);
  return chosenInSettings.value_or(IsLearningToRead());
}
