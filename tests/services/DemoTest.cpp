#include <gmock/gmock.h>

#include "core/Constants.h"
#include "demo/Demo.h"
#include "engine/storage/Files.h"
#include "engine/values/culture/Culture.h"
#include "login/LoginTest.h"
#include "services/Call.h"

class DemoTest : public LoginTest {
 protected:
  void FillWith(const std::string& people) {
    ASSERT_TRUE(Files::Write(file, people));
    Demo::Fill(folder, file);
  }
  Json DocumentOfMia() {
    Services::Service service({.folder = Demo::ServicesFolder(folder)});
    const auto answer = service.Respond(
        {.path = "/api/authenticatestudent", .body = R"({"username":"mia8","password":"otter4","api_token":null})"});
    return Json::Parse(Json::Parse(answer.body)["data"]["student"].Get("json", "null"));
  }

  // Returns today's date as the child's document stores it.
  static std::string Today() { return Culture::Invariant().FormatDate(StartOfDay(Clock::Local())); }

  TemporaryFolder home;
  std::filesystem::path folder = home.path / "data", file = home.path / "people.txt";
};

TEST_F(DemoTest, ChildHasTheWorkFromTheFileInAllProducts) {
  FillWith("child Mia: mia8, password otter4, age 8\n  4 days of work, streak 3, 70 stars to spend");
  const Json document = DocumentOfMia();
  for (const Services::Product& product : Services::products) {
    SCOPED_TRACE(product.section);
    const Json section = document[product.section];
    EXPECT_EQ(section["workDuringWeek"].Size(), 4u);
    EXPECT_EQ(section.Get("points", 0), 70);
    EXPECT_THAT(section["badges"].Write(), testing::HasSubstr("\"achieved\""));
  }
  for (const char* streak : {"streakMaths", "streakEnglish"})
    EXPECT_EQ(document["universal"][streak].Get("currentStreak", 0), 3) << streak;
}

TEST_F(DemoTest, ChildHasReachedTheWeeksTargetAndCanStillEarnStarsToday) {
  FillWith("child Mia: mia8, password otter4, age 8\n  4 days of work, streak 3, 70 stars to spend");
  const Json document = DocumentOfMia();
  for (const Services::Product& product : Services::products) {
    SCOPED_TRACE(product.section);
    const Json section = document[product.section];
    EXPECT_GE(section.Get("starsThisWeek", 0), section.Get("targetStars", 999));
    const Json today = section["workDuringWeek"][size_t(0)];
    EXPECT_EQ(today.Get("date", ""), Today());
    EXPECT_LT(today.Get("points", 999), Constants::dailyHealthyUsageStarLimit);
  }
}

TEST_F(DemoTest, VisitorsWorkIsKeptUntilTomorrow) {
  FillWith("child Mia: mia8, password otter4, age 8\n  2 days of work, 70 stars to spend");
  const auto visitorsWork = folder / "kelvramaths" / "settings";
  ASSERT_TRUE(Files::Write(visitorsWork, "what the visitor did"));
  Demo::Fill(folder, file);
  EXPECT_TRUE(Files::Exists(visitorsWork));

  Clock::Skip(std::chrono::days(1));
  Demo::Fill(folder, file);
  EXPECT_FALSE(Files::Exists(visitorsWork));
  EXPECT_EQ(DocumentOfMia()["maths"]["workDuringWeek"][size_t(0)].Get("date", ""), Today());
}

// For example, the concepts that the file assigns to children must exist.
TEST_F(DemoTest, DemoFileMatchesThePackagedContent) {
  Services::Service service({.hashCost = 1});
  EXPECT_NO_THROW(Services::People::Read(Demo::peopleFile).AddTo(service));
}
