// The dates and names of the spring or summer challenge, for the learning zone's messages.
#pragma once

#include <array>
#include <string>

#include "badges/BadgeManager.h"
#include "core/BuildSettings.h"
#include "engine/values/Clock.h"
#include "localisation/ILocalizationManager.h"
#include "state/document/CurrentStateManager.h"

struct ChallengeSeason {
  std::string word, name, family;  // "spring", "Spring", "SPRINGCHALLENGE"
  DateTime start, firstReminderEnd, registrationEnd, end;
  std::array<int, 2> badgeIds;
  int starsRequired;

  std::string Term(const std::string& before, const std::string& after) const {
    return ILocalizationManager::GetTranslation(before + name + after);
  }

  static bool AreMessagesEnabled() {
    const bool hasChallenges = BuildSettings::Instance->productId <= Constants::ENGLISH;
    const bool areMessagesOn = CurrentStateManager::GetJsonProperty(StateKeys::challengeMessaging, true);
    return hasChallenges && areMessagesOn && BadgeManager::CorrectLocaleForChallenge();
  }

  // Returns the spring challenge until the summer challenge starts, and then the summer one, even if neither is
  // running.
  static ChallengeSeason Nearest() {
    using namespace Constants;
    using namespace BadgeManager;
    if (Clock::Local() < SummerChallengeStartDate()) {
      return {.word = "spring",
              .name = "Spring",
              .family = "SPRINGCHALLENGE",
              .start = SpringChallengeStartDate(),
              .firstReminderEnd = SpringChallengeFirstReminderEndDate(),
              .registrationEnd = SpringChallengeRegistrationEndDate(),
              .end = SpringChallengeEndDate(),
              .badgeIds = {mathsSpringChallengeId, englishSpringChallengeId},
              .starsRequired = StarsRequiredForSpringChallenge()};
    }
    return {.word = "summer",
            .name = "Summer",
            .family = "SUMMERCHALLENGE",
            .start = SummerChallengeStartDate(),
            .firstReminderEnd = SummerChallengeFirstReminderEndDate(),
            .registrationEnd = SummerChallengeRegistrationEndDate(),
            .end = SummerChallengeEndDate(),
            .badgeIds = {mathsSummerChallengeId, englishSummerChallengeId},
            .starsRequired = StarsRequiredForSummerChallenge()};
  }
};
