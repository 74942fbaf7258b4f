#include "ServiceTest.h"

class ServiceLearning : public ServiceTest {
 protected:
  Json StoredDocumentOfSam() { return Json::Parse(SignIn("sam7", "apples").Get("json", "")); }
  Json StartData(int child, int product = maths) { return Data("getinitialdata", As(child, product)); }
  int CountRows(const std::string& table) {
    int count = 0;
    service->Change([&](Database& store) { count = *store.QueryFirst<int32_t>("SELECT COUNT(*) FROM " + table); });
    return count;
  }
};

TEST_F(ServiceLearning, SectionOfAnotherProductIsOnlyAcceptedIfItIsAhead) {
  auto section = [](int stars, int time) {
    return fmt::format(R"({{"totalStarsEarned":{},"saveTimestampUnix":{}}})", stars, time);
  };
  const std::string stored = section(50, 100);
  const struct {
    const char* what;
    std::string sent, kept;
  } cases[] = {{"fewer stars, although it's newer", section(49, 999), stored},
               {"as many stars, but older", section(50, 99), stored},
               {"no section", "null", stored},
               {"as many stars, and newer", section(50, 101), section(50, 101)},
               {"more stars, although it's older", section(51, 1), section(51, 1)}};
  for (auto& [what, sent, kept] : cases) {
    Save(sam, english, R"({"maths":)" + section(80, 100) + R"(,"english":)" + stored + "}");
    Save(sam, maths, R"({"maths":)" + section(80, 101) + R"(,"english":)" + sent + "}");
    const Json document = StoredDocumentOfSam();
    EXPECT_EQ(document["english"].Write(), kept) << what;
    EXPECT_EQ(document["maths"].Write(), section(80, 101));
  }
}

TEST_F(ServiceLearning, AppLeftOpenDoesntUndoWorkInOtherProducts) {
  // On day 8, Sam leaves maths open on the laptop.
  const std::string leftOpen = R"({"universal":{"streakMaths":{"workLastDone":8},"streakEnglish":{"workLastDone":8}},
                                   "maths":{"totalStarsEarned":30}})";
  Save(sam, maths, leftOpen);

  // On day 9, Sam uses both products on a tablet. Its English app has last heard of maths on day 7.
  Save(sam, maths, R"({"universal":{"streakMaths":{"workLastDone":9}},"maths":{"totalStarsEarned":40}})");
  Save(sam, english, R"({"universal":{"streakMaths":{"workLastDone":7},"streakEnglish":{"workLastDone":9}}})");

  // Then the laptop saves again what it still has from day 8.
  Save(sam, maths, leftOpen);
  const Json stored = StoredDocumentOfSam();
  EXPECT_EQ(stored["maths"].Get("totalStarsEarned", 0), 40);
  for (auto streak : {"streakMaths", "streakEnglish"}) {
    EXPECT_EQ(stored["universal"][streak].Get("workLastDone", 0), 9) << streak;
  }
}

// The child has bought something on a tablet, and then the laptop wakes up.
TEST_F(ServiceLearning, AppLeftOpenDoesntUndoAPurchase) {
  Save(sam, maths, R"({"maths":{"totalStarsEarned":40,"points":10,"saveTimestampUnix":5}})");
  Save(sam, maths, R"({"maths":{"totalStarsEarned":40,"points":40,"saveTimestampUnix":9}})");
  EXPECT_EQ(StoredDocumentOfSam()["maths"].Get("points", 0), 10);
}

// An exercise was left open while the child worked on a tablet. Now it's finished, with more stars than that work.
TEST_F(ServiceLearning, AppLeftOpenDoesntUndoWorkFromAnotherDevice) {
  constexpr int64_t secondsPerDay = 86400;
  const int64_t today = ToUnixSeconds(StartOfDay(Clock::Local()));
  const int64_t longAgo = today - 21 * secondsPerDay;
  const int64_t ahead = today + 30 * secondsPerDay;
  auto day = [](int64_t start, const Json& exercises, int starsOfGames) {
    return Json::Object({{"unixTimestamp", start}, {"exercises", exercises}, {"pointsOnGames", starsOfGames}});
  };
  auto exerciseAt = [](int64_t time, const Json& replacedTimes = {}) {
    return Json::Object({{"unixTimestamp", time}, {"replacedTimes", replacedTimes}});
  };
  auto document = [](int stars, int64_t time, int starsOfTablet, const Json& days) {
    const Json section = Json::Object({{"totalStarsEarned", stars},
                                       {"saveTimestampUnix", time},
                                       {"starsByDevice", Json::Object({{"3", starsOfTablet}})},
                                       {"workDuringWeek", days}});
    return Json::Object({{"maths", section}}).Write();
  };

  // The services have both exercises, and now the laptop sends its own copy with a third one. Each copy also says how
  // many stars the tablet has earned. If the laptop has merged the tablet's work into its copy, it knows all nine.
  constexpr int allStarsOfTablet = 9, oldStarsOfTablet = 7;
  const Json atHome = exerciseAt(today + 1);
  const Json onTablet = exerciseAt(today + 2);
  const Json now = exerciseAt(today + 3);
  const Json improved = exerciseAt(today + 3, Json::List({today + 2}));
  const Json storedDays = Json::List(
      {day(today, Json::List({atHome, onTablet}), 4), day(longAgo, Json::List({exerciseAt(longAgo + 1)}), 4)});
  const std::string stored = document(40, today, allStarsOfTablet, storedDays);
  const struct {
    std::string description;
    int64_t time;
    int starsOfTablet;
    Json exercises;
    int starsOfGames;
    bool isAccepted;
  } cases[] = {
      {"all is known", today, allStarsOfTablet, Json::List({atHome, onTablet, now}), 4, true},
      {"it was improved here", today, allStarsOfTablet, Json::List({atHome, improved}), 4, true},
      {"an exercise is missing", today, oldStarsOfTablet, Json::List({atHome, now}), 4, false},
      {"a game is missing", today, oldStarsOfTablet, Json::List({atHome, onTablet, now}), 0, false},
      // If its clock is a month ahead, the app thinks that this week's work is too old to keep. So exercises may be
      // missing although it has merged them.
      {"a month ahead, before merging", ahead, oldStarsOfTablet, Json::List({now}), 0, false},
      {"a month ahead, after merging", ahead, allStarsOfTablet, Json::List({now}), 0, true},
  };
  for (const auto& [description, time, starsOfTablet, exercises, starsOfGames, isAccepted] : cases) {
    service->Change([](Database& store) { store.Execute("DELETE FROM Document"); });
    Save(sam, maths, stored);
    const Json days = Json::List({day(time, exercises, starsOfGames)});
    for (int product : {english, maths}) Save(sam, product, document(50, time, starsOfTablet, days));
    const int starsNow = StoredDocumentOfSam()["maths"].Get("totalStarsEarned", 0);
    EXPECT_EQ(starsNow, isAccepted ? 50 : 40) << description;
  }
}

// Maths and times tables share a streak, but each only knows its own copy. A copy that believes the streak is lost has
// the length 0, and yesterday as its last day. The services only believe it if the streak really can't go on: a child
// can make up for one missed day, unless the streak is a single day long.
TEST_F(ServiceLearning, AppLeftOpenDoesntUndoTheSharedStreak) {
  constexpr int lost = 0;
  const struct {
    const char* what;
    int product, lastDay, sentLength, keptLength;
  } saves[] = {
      {"times tables, on day 9", tables, 9, 7, 7},
      {"maths, left open since day 7", maths, 7, 5, 7},
      {"maths, on day 10, doesn't know about day 9", maths, 9, lost, 7},
      {"maths, on day 10, after an exercise", maths, 10, 8, 8},
      {"times tables, on day 12: only day 11 was missed", tables, 11, lost, 8},
      {"times tables, on day 14: three days were missed", tables, 13, lost, lost},
      {"maths, on day 14, starts a new streak", maths, 14, 1, 1},
      {"times tables, on day 16: day 15 was missed, after a single day", tables, 15, lost, lost},
  };
  for (const auto& [what, product, lastDay, sentLength, keptLength] : saves) {
    const Json streak = Json::Object({{"workLastDone", lastDay}, {"currentStreak", sentLength}});
    Save(sam, product, Json::Object({{"universal", Json::Object({{"streakMaths", streak}})}}).Write());
    const Json stored = StoredDocumentOfSam()["universal"]["streakMaths"];
    EXPECT_EQ(stored.Get("currentStreak", -1), keptLength) << what;
  }
}

TEST_F(ServiceLearning, AppLeftOpenDoesntUndoTheChoiceOfACurriculum) {
  const struct {
    const char* what;
    int product, chosenAt;
    const char *sent, *kept;
  } saves[] = {{"the first choice", tables, 5, "eng", "eng"},
               {"an app left open since an earlier choice", maths, 4, "can", "eng"},
               {"a later choice", maths, 6, "nz", "nz"}};
  for (const auto& [what, product, chosenAt, sent, kept] : saves) {
    const Json universal = Json::Object({{"countryCode", sent}, {"countryCodeTimestamp", chosenAt}});
    Save(sam, product, Json::Object({{"universal", universal}}).Write());
    EXPECT_EQ(StoredDocumentOfSam()["universal"].Get("countryCode", ""), kept) << what;
  }
}

TEST_F(ServiceLearning, RepeatedAttemptIsStoredOnce) {
  for (const std::string& who : {As(sam), As(sam), As(sam, english), As(kim)}) {
    Data("recordexerciseattempt", who + R"(,"exercise":{"attempt_date":"2026-03-10 14:00:00"})");
  }
  EXPECT_EQ(CountRows("Attempt"), 3) << "Sam's attempt in maths was sent twice";
}

TEST_F(ServiceLearning, ReportIsStoredWithoutTheToken) {
  Data("reportquestion", As(sam) + R"(,"message":"Hm")");
  EXPECT_EQ(CountRows("Report WHERE json LIKE '%Hm%' AND json NOT LIKE '%token%'"), 1);
}

TEST_F(ServiceLearning, GuestsCanSendReportsButNotInAChildsName) {
  Data("reportquestion", R"("user_id":-1,"api_token":"","message":"A guest's")");
  EXPECT_NE(Refusal("reportquestion", R"("user_id":101,"api_token":"","message":"Not Sam's")"), "");
  EXPECT_EQ(CountRows("Report"), 1);
}

// Guests can send reports without a token.
TEST_F(ServiceLearning, ReportsCannotFillTheDisk) {
  auto report = [](const std::string& message, const std::string& screenshot) {
    return R"("user_id":-1,"api_token":"","message":")" + message + R"(","screenshot":")" + screenshot + "\"";
  };
  const std::string fiveMegabytes(5'000'000, 'x');
  Data("reportquestion", report("With a huge picture", fiveMegabytes));
  EXPECT_NE(Refusal("reportquestion", report(fiveMegabytes, "")), "");
  EXPECT_EQ(CountRows("Report WHERE json LIKE '%huge%' AND length(json) < 1000"), 1) << "without the picture";

  Data("reportquestion", As(sam) + R"(,"message":"Sam's")");
  for (int i = 0; i < 30; ++i) Data("reportquestion", report("Number " + std::to_string(i), "xyz"));
  EXPECT_EQ(CountRows("Report WHERE child_id = 0"), 20) << "all guests together have twenty";
  EXPECT_EQ(CountRows("Report WHERE json LIKE '%Number 29%' OR child_id = 101"), 2) << "the latest one, and Sam's";
}

TEST_F(ServiceLearning, AppIsToldToRetryAnAttemptThatCannotBeStored) {
  service->Change([](Database& store) { store.Execute("PRAGMA query_only = 1"); });
  const std::string attempt = "{" + As(sam) + R"(,"exercise":{"attempt_date":"2026-03-10 14:00:00"}})";
  EXPECT_EQ(service->Respond({.path = "/api/recordexerciseattempt", .body = attempt}).status, 503);
}

TEST_F(ServiceLearning, ReassessmentAppliesToOneProduct) {
  const std::string start = R"(,"enter_reassessment":true,"assessment_uuid":"a-1")";
  const std::string end = R"(,"enter_reassessment":false,"assessment_uuid":null)";
  Data("setreassessment", As(sam) + start);
  Data("setreassessment", As(sam, english) + end);
  EXPECT_EQ(StartData(sam)["reassessment"].Write(), R"({"in_reassessment":true,"assessment_uuid":"a-1"})");
  EXPECT_FALSE(StartData(sam, english)["reassessment"].Get("in_reassessment", true));

  Data("setreassessment", As(sam) + end);
  EXPECT_FALSE(StartData(sam)["reassessment"].Get("in_reassessment", true));
}

TEST_F(ServiceLearning, AssignmentBelongsToItsChildAndTheProductOfItsConcept) {
  auto topic = [](int id) {
    return fmt::format(R"(,"topic_id":{},"assigned_by_user_type_id":5,"date_to_show":"2026-03-10 00:00:00")", id);
  };
  EXPECT_NE(Refusal("assignaddedextra", As(sam) + topic(999999)), "");

  const Json assignment = Data("assignaddedextra", As(sam) + topic(2001))["added_extra"];
  const std::string assignmentId = R"(,"added_extra_id":)" + assignment["id"].Write();
  Data("removeaddedextra", As(kim) + assignmentId);
  EXPECT_EQ(Data("getaddedextras", As(sam, english)), Json::List({assignment}));
  EXPECT_EQ(StartData(sam, english)["added_extras"], Json::List({assignment}));
  EXPECT_EQ(StartData(sam, maths)["added_extras"].Size(), 0u);

  for (int call = 0; call < 2; ++call) Data("removeaddedextra", As(sam) + assignmentId);
  EXPECT_EQ(StartData(sam, english)["added_extras"].Size(), 0u);
}

TEST_F(ServiceLearning, OnlyTheRightChildCanClaimAReward) {
  const std::string promised = "1", claimed = "2";
  const std::string rewardId = R"(,"reward_id":)" + Each(StartData(kim)["rewards"], "id");
  EXPECT_NE(Refusal("updaterewardstatus", As(sam) + rewardId), "");
  EXPECT_EQ(Each(StartData(kim)["rewards"], "reward_status_id"), promised);

  for (int call = 0; call < 2; ++call) Data("updaterewardstatus", As(kim) + rewardId);
  EXPECT_NE(Refusal("updaterewardstatus", As(kim, english) + rewardId), "")
      << "it would be paid for again, with another product's stars";
  EXPECT_EQ(Each(StartData(kim)["rewards"], "reward_status_id"), claimed);
}

// Sam has no class. The teacher of Eve's class has closed its leaderboards, and Eve still has the older badge page.
TEST_F(ServiceLearning, ClassAndChildSettingsDecideWhatIsUnlocked) {
  EXPECT_TRUE(StartData(sam)["settings"].Get("leaderboards_unlocked", false));
  EXPECT_EQ(StartData(eve)["settings"].Write(),
            R"({"secretfiles_unlocked":true,"leaderboards_unlocked":false,"newsfeed_unlocked":true})");
  EXPECT_TRUE(StartData(sam)["feature_flags"].Get("badges_redesign_enabled", false));
  EXPECT_FALSE(StartData(eve)["feature_flags"].Get("badges_redesign_enabled", true));
}

TEST_F(ServiceLearning, InvalidInputIsLoggedAndChangesNothing) {
  const std::string who = R"({"user_id":101,"api_token":"token-101","product_id":)";
  const std::string validBody = who + R"(1,"current_state":"{}"})";
  const struct {
    Services::Request request;
    int status;
    std::string line;
  } cases[] = {
      {{.body = "secret"}, 400, "the body is not JSON"},
      {{.body = "[]"}, 400, "the body is not an object"},
      {{.body = who + "1}"}, 400, "current_state is missing"},
      {{.body = who + R"("1","current_state":"{}"})"}, 400, "product_id is of the wrong kind"},
      {{.body = who + R"(5,"current_state":"{}"})"}, 400, "product_id is not a product"},
      {{.body = who + R"(1,"current_state":"[\"secret\"]"})"}, 400, "current_state is not an object"},
      {{.body = validBody + std::string(16 << 20, ' ')}, 413, "more than 16 MB"},
      {{.contentType = "text/plain", .body = validBody}, 400, "the Content-Type is not JSON"},
      {{.host = "127.0.0.1:80.example.org", .body = validBody}, 403, "the Host is not 127.0.0.1"},
  };
  for (auto [request, status, line] : cases) {
    log.clear();
    request.path = "/api/updatestudent";
    EXPECT_EQ(service->Respond(request).status, status) << line;
    EXPECT_THAT(log, testing::ElementsAre("updatestudent: " + line));
  }
  EXPECT_TRUE(SignIn("sam7", "apples")["json"].IsNull());
}

TEST_F(ServiceLearning, OtherAddressesReturnNotFound) {
  for (auto path : {"/parents/1001.json", "/2.8/1001.json", "/api/updatestudent", "/../services.db"}) {
    const Services::Answer answer = service->Respond({.method = "GET", .path = path});
    EXPECT_EQ(answer.status, 404) << path;
    EXPECT_THAT(answer.body, testing::HasSubstr("Page not found"));
  }
}
