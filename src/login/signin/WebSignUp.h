// Recognises children who have signed up on the web page and open the app for the first time. They have an account, but
// haven't chosen a curriculum or done any work yet.
#pragma once

#include "state/document/CurrentStateManager.h"

namespace WebSignUp {

inline bool HasCurriculum() {
  return !CurrentStateManager::GetJsonProperty(StateKeys::countryCode.AsStored()).IsNull();
}

// Returns true if the child has earned stars in this app or begun the placement. New documents count 0 stars, so one
// without a count isn't new.
inline bool HasWork() {
  const bool isNewDocument = CurrentStateManager::GetJsonProperty(StateKeys::totalStarsEarned, -1) == 0;
  return !isNewDocument || !CurrentStateManager::GetJsonProperty(StateKeys::assessmentData).IsNull();
}

}  // namespace WebSignUp
