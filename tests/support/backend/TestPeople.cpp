#include "support/backend/TestPeople.h"

#include "engine/values/JsonRecords.h"
#include "services/Call.h"
#include "services/People.h"

using Services::People;

// Adds a save to a section, but only the parts that friends can see.
static void AddSaveTo(Json& section, const People::Save& save, DateTime time) {
  auto append = [&](const char* member, const Json& item) {
    Json list = section[member].IsList() ? section[member] : Json::List();
    list.Add(item);
    section.Set(member, list);
  };
  auto record = [&](const char* name, int value) {
    return Json::Object({{"recordID", name}, {"value", value}, {"date", ToUnixSeconds(time)}});
  };

  section.Set("totalStarsEarned", section.Get("totalStarsEarned", 0) + save.stars);
  section.Set("records", Json::List({record("maxStarsInADay", save.stars), record("currentStreak", save.streak),
                                     record("longestStreak", save.streak)}));
  append("workDuringWeek", Json::Object({{"unixTimestamp", ToUnixSeconds(StartOfDay(time))}, {"points", save.stars}}));
  for (int id : save.badges) {
    append("badges", Json::Object({{"id", id}, {"progress", 100}, {"achieved", Services::TimeText(time)}}));
  }
}

// Every product gets the same saves.
static void SendSaves(Services::Service& service, const People::Child& child) {
  Json document = Json::Object();
  Json section = Json::Object();
  for (const People::Save& save : child.saves) {
    const DateTime time = Clock::Local() - std::chrono::days(save.daysAgo);
    AddSaveTo(section, save, time);
    for (const Services::Product& product : Services::products) {
      document.Set(product.section, section);
      const Json body = Json::Object({{"user_id", child.account.id},
                                      {"api_token", child.account.token},
                                      {"product_id", product.id},
                                      {"current_state", document.Write()}});
      service.Respond({.path = "/api/updatestudent", .body = body.Write(), .localTime = time});
    }
  }
}

std::unique_ptr<Services::Service> ServiceWithTestPeople(std::function<void(const std::string&)> log) {
  auto service = std::make_unique<Services::Service>(Services::Options{.hashCost = 1, .log = std::move(log)});
  People people = People::Read("tests/support/backend/people.txt");
  people.AddTo(*service);
  for (const People::Child& child : people.children) SendSaves(*service, child);
  return service;
}
