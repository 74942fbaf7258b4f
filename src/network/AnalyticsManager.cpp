#include "network/AnalyticsManager.h"

#include <algorithm>

#include "core/BuildSettings.h"
#include "engine/values/Log.h"

static std::vector<std::string> signUpEventsLogged;

static void LogEventLine(bool isWanted, const std::string& name, const std::string& parameter,
                         const std::string& value) {
  if (isWanted) Log::Info("{} | {} | {}", name, parameter, value);
}

void AnalyticsManager::LogEvent(const std::string& eventName, std::optional<std::string> parameterName,
                                std::optional<std::string> parameterValue) {
  LogEventLine(BuildSettings::Instance->logRemoteConfig, eventName, parameterName.value_or(""),
               parameterValue.value_or(""));
  AnalyticsService::Event event{eventName, {}};
  if (parameterName && parameterValue) event.parameters = {{*parameterName, *parameterValue}};
  AnalyticsService::Collect(std::move(event));
}

void AnalyticsManager::SetCurrentScreen(const std::string& nextScene) {
  AnalyticsService::Collect({"screen_view", {{"screen_class", nextScene}, {"screen_name", nextScene}}});
}

void AnalyticsManager::LogSignUpProgress(const std::string& stepName) {
  const bool isLogged = std::ranges::count(signUpEventsLogged, stepName) > 0;
  if (isLogged) return;
  signUpEventsLogged.push_back(stepName);
  LogEvent(stepName);
}

void AnalyticsManager::ResetSignUpProgress() { signUpEventsLogged.clear(); }

static std::string TimeBucket(int64_t seconds) {
  if (seconds < 5) return "< 5 seconds";
  if (seconds < 10) return "5 - 9 seconds";
  if (seconds < 60) return fmt::format("{0}0 - {0}9 seconds", seconds / 10);
  if (seconds <= 120) return "1 - 2 minutes";
  if (seconds <= 300) return "2 - 5 minutes";
  if (seconds <= 600) return "5 - 10 minutes";
  return "> 10 minutes";
}

static std::string StarsBucket(int64_t stars) {
  if (stars < 10) return "< 10";
  if (stars < 20) return "10 - 19";
  if (stars < 50) return "20 - 49";
  if (stars < 100) return "50 - 99";
  return "> 100";
}

// The parameter is named after the page, and its value is the time.
void AnalyticsManager::LogTimeSpentOnPage(const std::string& pageName, int64_t timeSpent) {
  LogEvent("time_spent_on_page", pageName, TimeBucket(timeSpent));
}

void AnalyticsManager::LogStarsSpent(const std::string& pageName, int64_t starsSpent) {
  const std::string bucket = StarsBucket(starsSpent);
  LogEventLine(BuildSettings::Instance->enableABTestingDebugLabel, "stars_spent", pageName, bucket);
  LogEvent("stars_spent", pageName, bucket);
}

// --- The service

static std::vector<AnalyticsService::Event> analyticsEvents;
static bool analyticsCollects = true;

void AnalyticsService::Collect(Event event) {
  constexpr size_t maxEvents = 1000;
  if (!analyticsCollects) return;
  if (analyticsEvents.size() == maxEvents) analyticsEvents.erase(analyticsEvents.begin());
  analyticsEvents.push_back(std::move(event));
}

const std::vector<AnalyticsService::Event>& AnalyticsService::Events() { return analyticsEvents; }

void AnalyticsService::SetAnalyticsEnabled(bool on) { analyticsCollects = on; }

void AnalyticsService::Reset() {
  analyticsEvents.clear();
  analyticsCollects = true;
}
