// Measures the local services as the app uses them: over the loopback address, with a database on disk.
#include <benchmark/benchmark.h>

#include "FourWeeks.h"
#include "engine/values/Json.h"
#include "engine/web/WebRequest.h"
#include "services/Call.h"
#include "services/program/WebServer.h"
#include "tests/support/Finish.h"
#include "tests/support/TemporaryFolder.h"

namespace {

// Returns a year of work in this product: the last weeks in full, and the IDs of all the year's questions.
Json SectionOfAYear() {
  Json answered = Json::List();
  Json badges = Json::List();
  for (int i = 0; i < 365 * 45; ++i) answered.Add(1021000 + i);
  for (int id = 1; id <= 100; ++id) badges.Add(Json::Object({{"id", id}, {"achieved", "2026-01-05 09:00:00"}}));
  return Json::Object({{"workDuringWeek", FourWeeksOfWork(/*firstConcept=*/1021)},
                       {"questionAnsweredArray", answered},
                       {"badges", badges}});
}

class ClassOf35 {
 public:
  ClassOf35() {
    const std::string password = Services::HashSecret("otter4", service.options.hashCost);
    document = Json::Object({{"maths", SectionOfAYear()}}).Write();
    for (int id = 1; id <= 35; ++id) {
      Services::Account child{.id = id,
                              .type = Services::UserType::Child,
                              .username = "child" + std::to_string(id),
                              .password = password,
                              .token = "bench",
                              .class_id = 1};
      service.Change([&](Database& store) { Services::AddAccount(store, child, Clock::Local()); });
      service.Respond({.path = "/api/updatestudent", .body = RequestOf(id, document)});
    }
  }

  std::string RequestOf(int child, const std::string& currentState = "") const {
    return Json::Object({{"user_id", child},
                         {"api_token", "bench"},
                         {"product_id", 1},
                         {"with_family", true},
                         {"with_class", true},
                         {"current_state", currentState}})
        .Write();
  }
  void Measure(benchmark::State& state, const std::string& operation, const std::string& body) {
    for (auto _ : state) {
      const WebReply reply = Finish(Web::Send(WebRequest::PostJson(server.Address() + "/api/" + operation, body)));
      if (!reply.body.starts_with(R"({"error":false)")) return state.SkipWithError("the call failed");
    }
  }

  TemporaryFolder folder;
  Services::Service service{{.folder = folder.path}};
  std::string document;  // of every child

 private:
  Services::WebServer server{service, 0};
};

constexpr char signInByPassword[] = R"({"username":"child1","password":"otter4","api_token":null})";

void ServicesReady(benchmark::State& state) {
  const ClassOf35 stored;
  for (auto _ : state) {
    Services::Service service({.folder = stored.folder.path});
    Services::WebServer server(service, 0);
    Finish(Web::Get(server.Address() + "/api/checkconnection"));
  }
}

void ServicesSaveAYearsWork(benchmark::State& state) {
  ClassOf35 all;
  all.Measure(state, "updatestudent", all.RequestOf(1, all.document));
}

void ServicesLeaderboardOf35(benchmark::State& state) {
  ClassOf35 all;
  all.Measure(state, "getleaderboarddata", all.RequestOf(1));
}

void ServicesPasswordCheck(benchmark::State& state) {
  ClassOf35().Measure(state, "authenticatestudent", signInByPassword);
}

void ServicesCallDuringPasswordChecks(benchmark::State& state) {
  ClassOf35 all;
  std::jthread signingIn([&](std::stop_token stop) {
    while (!stop.stop_requested()) all.service.Respond({.path = "/api/authenticatestudent", .body = signInByPassword});
  });
  constexpr int otherChild = 2;  // child 1 is signing in
  all.Measure(state, "getinitialdata", all.RequestOf(otherChild));
}

BENCHMARK(ServicesReady)->Iterations(10);
BENCHMARK(ServicesSaveAYearsWork)->Iterations(20);
BENCHMARK(ServicesLeaderboardOf35)->Iterations(20);
BENCHMARK(ServicesPasswordCheck)->Iterations(5);
BENCHMARK(ServicesCallDuringPasswordChecks)->Iterations(200);

}  // namespace
