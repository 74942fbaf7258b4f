// What the app reports about its use: names of events, never a person's data.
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

// The parameter goes along only when it has both a name and a value.
void LogEvent(const std::string& eventName, std::optional<std::string> parameterName = {},
              std::optional<std::string> parameterValue = {});
void SetCurrentScreen(const std::string& nextScene);
// Each step once, until the sign-up begins anew.
void LogSignUpProgress(const std::string& stepName);
void ResetSignUpProgress();
// Rough amounts, such as "10 - 19 seconds".
void LogTimeSpentOnPage(const std::string& pageName, int64_t timeSpent);
void LogStarsSpent(const std::string& pageName, int64_t starsSpent);

}  // namespace AnalyticsManager

// Where the events go. In this build they stay in memory, and nothing leaves the device.
namespace AnalyticsService {

struct Event {
  std::string name;
  std::vector<std::pair<std::string, std::string>> parameters;
  bool operator==(const Event&) const = default;
};
void Send(Event event);
const std::vector<Event>& Events();  // the latest ones
void SetCollectionEnabled(bool on);
void Reset();

}  // namespace AnalyticsService
