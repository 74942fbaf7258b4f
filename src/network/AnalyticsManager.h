// Reports how the app is used. Events don't say who the user is.
//
//   AnalyticsManager::LogEvent("exercise_started", "type", "xADay");
//   AnalyticsManager::LogTimeSpentOnPage("rewards", seconds);
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace AnalyticsManager {

// The parameter is only sent if it has both a name and a value.
void LogEvent(const std::string& eventName, std::optional<std::string> parameterName = {},
              std::optional<std::string> parameterValue = {});
void SetCurrentScreen(const std::string& nextScene);
// Reports each sign-up step only once, until ResetSignUpProgress is called.
void LogSignUpProgress(const std::string& stepName);
void ResetSignUpProgress();
// These report rough amounts, such as "10 - 19 seconds".
void LogTimeSpentOnPage(const std::string& pageName, int64_t timeSpent);
void LogStarsSpent(const std::string& pageName, int64_t starsSpent);

}  // namespace AnalyticsManager

// Receives the events. In this build, they stay in memory and never leave the device.
namespace AnalyticsService {

struct Event {
  std::string name;
  std::vector<std::pair<std::string, std::string>> parameters;
  bool operator==(const Event&) const = default;
};
void Collect(Event event);
const std::vector<Event>& Events();  // the latest ones
void SetAnalyticsEnabled(bool on);
void Reset();

}  // namespace AnalyticsService
