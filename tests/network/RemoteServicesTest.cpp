#include <gmock/gmock.h>

#include "NetworkTest.h"
#include "network/AnalyticsManager.h"
#include "network/RemoteConfigManager.h"
#include "network/SlackBot.h"

using testing::ElementsAre;
using testing::IsEmpty;

class RemoteServicesTest : public NetworkTest {
 protected:
  RemoteServicesTest() {
    AnalyticsService::Reset();
    AnalyticsManager::ResetSignUpProgress();
    RemoteConfigManager::isRemoteConfigInitialized = false;
  }
  ~RemoteServicesTest() {
    AnalyticsService::Reset();
    RemoteConfigManager::isRemoteConfigInitialized = false;
  }
  void StartServices() {
    RemoteServicesManager::InitializeRemoteServices();
    app->Wait(0.1);
  }
  static std::string LastValue() { return AnalyticsService::Events().back().parameters.at(0).second; }
  const std::string questionCount = "questionOnlyAssignmentQuestionCount";
  static constexpr int valueBeforeStart = 3;  // what the app uses until the services have started
};

TEST_F(RemoteServicesTest, FetchedValuesOverrideTheShippedOnes) {
  Deployment::Get().remoteConfiguration = Json::Object({{questionCount, 12}, {"on", true}});
  EXPECT_EQ(RemoteConfigManager::GetIntValue(questionCount, valueBeforeStart), valueBeforeStart)
      << "nothing has been fetched yet";

  StartServices();
  EXPECT_EQ(RemoteConfigManager::GetIntValue(questionCount, valueBeforeStart), 12);
  EXPECT_TRUE(RemoteConfigManager::GetBooleanValue("on", false));

  // These weren't fetched.
  EXPECT_EQ(RemoteConfigManager::GetIntValue("questionOnlyAssignmentStartingQuestionNumber", valueBeforeStart),
            Constants::questionOnlyAssignmentStartingQuestionNumber);
  EXPECT_NE(RemoteConfigManager::GetStringValue("privacyPolicyUrl", ""), "");
}

TEST_F(RemoteServicesTest, FetchedNumbersAreCutToTheirLow32Bits) {
  const int64_t tooLarge = (int64_t(1) << 32) + 10;
  Deployment::Get().remoteConfiguration = Json::Object({{"large", tooLarge}});
  StartServices();
  EXPECT_EQ(RemoteConfigManager::GetIntValue("large", valueBeforeStart), 10);
}

TEST_F(RemoteServicesTest, SecondStartIsIgnoredWhileTheFirstIsStillRunning) {
  RemoteServicesManager::InitializeRemoteServices();
  StartServices();
  const std::vector<HttpRequest> requests = backend->server.Requests();
  EXPECT_EQ(std::ranges::count(requests, "/prod/userlocation", &HttpRequest::path), 1);
}

// Iceland, with the country code IS, is the only country where the app doesn't use its remote services.
TEST_F(RemoteServicesTest, EventsAreNotCollectedInIceland) {
  backend->server.AnswerNext("GET", "/prod/userlocation", {.body = R"({"country":"IS"})"});
  StartServices();
  AnalyticsManager::LogEvent("opened");
  EXPECT_THAT(AnalyticsService::Events(), IsEmpty());
}

TEST_F(RemoteServicesTest, RemoteValuesAreNotFetchedInIceland) {
  Deployment::Get().remoteConfiguration = Json::Object({{questionCount, 12}});
  backend->server.AnswerNext("GET", "/prod/userlocation", {.body = R"({"country":"IS"})"});
  StartServices();
  EXPECT_EQ(RemoteConfigManager::GetIntValue(questionCount, valueBeforeStart), valueBeforeStart);
}

TEST_F(RemoteServicesTest, FeatureIsOnlyRequestedOnce) {
  backend->server.AnswerNext("POST", "/api/getgrowthbookfeatureenabled",
                             {.body = R"({"data":{"is_feature_enabled":true}})"});
  EXPECT_TRUE(Finish(GrowthBookManager::IsFeatureEnabled(101, "token-101", "new_badges")));
  EXPECT_TRUE(Finish(GrowthBookManager::IsFeatureEnabled(101, "token-101", "new_badges")));
  EXPECT_EQ(backend->ReceivedBodies("getgrowthbookfeatureenabled").size(), 1u);
}

TEST_F(RemoteServicesTest, FeatureStaysOffIfItsRequestFails) {
  backend->server.SwitchOff();
  EXPECT_FALSE(Finish(GrowthBookManager::IsFeatureEnabled(101, "token-101", "new_badges")));
  constexpr int notStored = 5;
  EXPECT_EQ(StoredSettings::GetNumber("new_badges", notStored), 0) << "the app remembers this, and doesn't ask again";
}

TEST_F(RemoteServicesTest, EventsOnlyContainApproximateAmounts) {
  const std::map<int, std::string> times = {{-3, "< 5 seconds"},     {4, "< 5 seconds"},      {9, "5 - 9 seconds"},
                                            {10, "10 - 19 seconds"}, {59, "50 - 59 seconds"}, {60, "1 - 2 minutes"},
                                            {121, "2 - 5 minutes"},  {600, "5 - 10 minutes"}, {601, "> 10 minutes"}};
  for (const auto& [seconds, reported] : times) {
    AnalyticsManager::LogTimeSpentOnPage("rewards", seconds);
    EXPECT_EQ(LastValue(), reported) << seconds;
  }

  const std::map<int, std::string> amounts = {
      {9, "< 10"}, {10, "10 - 19"}, {49, "20 - 49"}, {99, "50 - 99"}, {100, "> 100"}};
  for (const auto& [stars, reported] : amounts) {
    AnalyticsManager::LogStarsSpent("rewards", stars);
    const AnalyticsService::Event event = {"stars_spent", {{"rewards", reported}}};
    EXPECT_EQ(AnalyticsService::Events().back(), event);
  }
}

TEST_F(RemoteServicesTest, EachSignUpStepIsCountedOnce) {
  for (int signUp = 0; signUp < 2; ++signUp) {
    AnalyticsManager::ResetSignUpProgress();
    AnalyticsManager::LogSignUpProgress("names");
    AnalyticsManager::LogSignUpProgress("names");
  }
  const AnalyticsService::Event names = {"names", {}};
  EXPECT_THAT(AnalyticsService::Events(), ElementsAre(names, names)) << "each sign-up must be counted once";
}

TEST_F(RemoteServicesTest, EventsWithoutAValueAndScreensAreCounted) {
  AnalyticsManager::LogEvent("bare", "name", {});
  AnalyticsManager::SetCurrentScreen("MainMenu");
  EXPECT_THAT(
      AnalyticsService::Events(),
      ElementsAre(AnalyticsService::Event{"bare", {}},
                  AnalyticsService::Event{"screen_view", {{"screen_class", "MainMenu"}, {"screen_name", "MainMenu"}}}));
}

TEST_F(RemoteServicesTest, AWebhookGetsTheMessageAsAForm) {
  backend->server.On("POST", "/hook", [](auto&) { return HttpAnswer{.body = "ok"}; });
  SlackBot::Send("a \"b\" & c", backend->Address() + "/hook");
  app->Wait(0.1);
  EXPECT_EQ(backend->server.Requests().back().body, "payload=%7B%22text%22%3A%22a%20%5C%22b%5C%22%20%26%20c%22%7D");
}
