#include "NetworkTest.h"
#include "network/NetworkConnections.h"

class ConnectivityTest : public NetworkTest {
 protected:
  ConnectivityTest() {
    AppHooks::ShowOfflineFlag = [this] { flag = "shown"; };
    AppHooks::HideOfflineFlag = [this](bool) { flag = "hidden"; };
    AppHooks::SetOfflineFlagText = [this](const std::string& text) { flagText = text; };
  }
  ~ConnectivityTest() {
    AppHooks::ShowOfflineFlag = [] {};
    AppHooks::HideOfflineFlag = [](bool) {};
    AppHooks::SetOfflineFlagText = [](const std::string&) {};
  }
  int ProbeCount() {
    const std::vector<HttpRequest> requests = backend->server.Requests();
    return std::ranges::count(requests, "/api/checkconnection", &HttpRequest::path);
  }
  void CheckNow() { Finish(Client().CheckInternetConnection(/*forceCheck=*/true)); }
  void CheckIfDue() { Finish(Client().CheckInternetConnection(/*forceCheck=*/false)); }

  std::string flag, flagText;
};

TEST_F(ConnectivityTest, ProbesLessAndLessOftenWhileTheBackendIsUnreachable) {
  EXPECT_EQ(ProbeCount(), 1);  // the app probes once when it starts
  EXPECT_EQ(Client().secondsBeforeNextConnectivityCheck, 5);

  backend->server.On("GET", "/api/checkconnection", [](auto&) { return HttpAnswer{.status = 503}; });
  // Each pause is half as long again as the one before, up to a minute.
  for (int expectedPause : {8, 12, 18, 27, 40, 60, 60}) {
    CheckNow();
    EXPECT_EQ(Client().secondsBeforeNextConnectivityCheck, expectedPause);
    EXPECT_FALSE(Client().internetIsAvailable);
    EXPECT_EQ(flag, "shown");
  }
  const int probesBefore = ProbeCount();
  Clock::Skip(std::chrono::seconds(59));
  CheckIfDue();
  EXPECT_EQ(ProbeCount(), probesBefore);

  backend->server.On("GET", "/api/checkconnection", [](auto&) { return HttpAnswer{.body = "any"}; });
  Clock::Skip(std::chrono::seconds(1));
  CheckIfDue();
  EXPECT_EQ(ProbeCount(), probesBefore + 1);
  EXPECT_TRUE(Client().internetIsAvailable);
  EXPECT_EQ(flag, "hidden");
  EXPECT_EQ(Client().secondsBeforeNextConnectivityCheck, 5);
}

TEST_F(ConnectivityTest, OperationsFailImmediatelyWithoutAConnection) {
  BuildSettings::Instance->forceOfflineWorking = true;
  const size_t requestsBefore = backend->server.Requests().size();
  auto reply = Finish(Client().CheckUsername("ann", 4));
  EXPECT_TRUE(reply.error);
  EXPECT_EQ(reply.message, "Internet was not reachable in any form.");
  EXPECT_FALSE(reply.data);
  EXPECT_FALSE(Client().internetIsAvailable);
  EXPECT_EQ(backend->server.Requests().size(), requestsBefore);

  // When the connection is back and a probe is due, the next operation probes first, and then works.
  BuildSettings::Instance->forceOfflineWorking = false;
  Clock::Skip(std::chrono::seconds(60));
  EXPECT_FALSE(Finish(Client().CheckUsername("ann", 4)).error);
  EXPECT_EQ(flag, "hidden");
}

TEST_F(ConnectivityTest, SettingTheClockBackDoesntDelayTheNextProbe) {
  backend->server.SwitchOff();
  CheckNow();
  backend->server.SwitchOn();
  Clock::Skip(-std::chrono::hours(3));
  CheckIfDue();
  EXPECT_TRUE(Client().internetIsAvailable);
}

TEST_F(ConnectivityTest, BuildWithAccessCodesShowsItsEnvironment) {
  BuildSettings::Instance->enableAccessCodes = true;
  StoredSettings::SetText("server", "UK-QA");
  backend->server.SwitchOff();
  CheckNow();
  EXPECT_EQ(flagText, "Offline (UK-QA)");
  backend->server.SwitchOn();
  CheckNow();
  EXPECT_EQ(flagText, "UK-QA");
  EXPECT_EQ(flag, "shown");
}
