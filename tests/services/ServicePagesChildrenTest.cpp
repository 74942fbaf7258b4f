// Tests the parents' pages about a child: the work, the level, the rewards and the details.
#include "ServicePagesFixture.h"
#include "engine/values/JsonRecords.h"

using testing::AllOf, testing::HasSubstr, testing::Not;

class ServicePagesChildren : public ServicePagesFixture {};

TEST_F(ServicePagesChildren, ParentsChangesReachTheAppWithItsNextCall) {
  pat.SignIn("pat@example.org", "Kites-42");
  auto startData = [&](int product) { return Data("getinitialdata", As(sam, product)); };
  pat.Post("/parents/children/101/goals", "stars-maths=45&stars-english=&stars-tables=&stars-spell=");
  EXPECT_EQ(startData(maths)["user_goal"]["101"]["goal"].Get("target_stars", 0), 45);
  EXPECT_EQ(startData(english)["user_goal"].Size(), 0u);
  EXPECT_EQ(pat.Post("/parents/children/101/goals", "stars-maths=0").status, 422);

  pat.Post("/parents/children/101/goals", "find-level=english");
  EXPECT_TRUE(startData(english)["reassessment"].Get("in_reassessment", false));
  EXPECT_FALSE(startData(maths)["reassessment"].Get("in_reassessment", true));

  pat.Post("/parents/children/101/assignments", "set=2001");
  EXPECT_EQ(Each(startData(english)["added_extras"], "concept_id"), "2001");
}

TEST_F(ServicePagesChildren, NamesAreEscaped) {
  pat.SignIn("pat@example.org", "Kites-42");
  const std::string name = R"(<script>alert(1)</script>"'&)";
  pat.Post("/parents/children/101/details", "username=sam7&first_name=%3Cscript%3Ealert(1)%3C%2Fscript%3E%22%27%26");
  ASSERT_EQ(NameOfSam(), name);
  for (const std::string page : {"", "/goals", "/assignments", "/rewards", "/details", "/delete"}) {
    const std::string body = pat.Get("/parents/children/101" + page).body;
    EXPECT_THAT(body, HasSubstr("&lt;script&gt;alert(1)&lt;/script&gt;&quot;&#39;&amp;")) << page;
    EXPECT_THAT(body, Not(HasSubstr("<script")));
  }
}

// --- Work and level

// After a missed day, the app records the next exercise under that day. The page must show the real day, but keep the
// app's total for the week.
TEST_F(ServicePagesChildren, ExerciseIsShownOnTheDayItWasDone) {
  constexpr int64_t day = 86400, afterSchool = 14 * 3600;
  const int64_t today = ToUnixSeconds(StartOfDay(Clock::Local()));
  auto exercise = [](int type, int points, int64_t time) {
    return Json::Object({{"exerciseTypeId", type}, {"points", points}, {"unixTimestamp", time}});
  };
  auto record = [](int64_t start, int points, const std::vector<Json>& exercises) {
    return Json::Object({{"unixTimestamp", start}, {"points", points}, {"exercises", ToJson(exercises)}});
  };
  constexpr int daily = 1;
  constexpr int challenge = 10;       // earns a star for five right answers
  constexpr int timeOfReplaced = -2;  // if the child does an exercise again, the app takes the first run's time away
  Json replaced = exercise(daily, 3, timeOfReplaced);
  replaced.Set("improved", true);

  // Today is Tuesday.
  //   recorded under  done on      stars
  //   Monday          Monday       3 from games, and 2 from the challenge
  //   Monday          Tuesday      4
  //   last Tuesday    Wednesday    6
  //   last Monday     last Monday  5
  const Json days = ToJson(std::vector{
      record(today - day, 3 + 2 + 4,
             {replaced, exercise(challenge, 10, today - day + afterSchool), exercise(daily, 4, today + afterSchool)}),
      record(today - 7 * day, 6, {exercise(daily, 6, today - 6 * day + afterSchool)}),
      record(today - 8 * day, 5, {exercise(daily, 5, today - 8 * day + afterSchool)})});
  Save(sam, maths, Json::Object({{"maths", Json::Object({{"workDuringWeek", days}})}}).Write());

  pat.SignIn("pat@example.org", "Kites-42");
  const std::string work = "/parents/children/101";
  const std::string thisWeek = pat.Get(work).body;
  const std::pair<int, const char*> starsOfDays[] = {{6, "Wed"}, {0, "Sun"}, {3 + 2, "Mon"}, {4, "Tue"}};
  for (const std::string& page : {thisWeek, pat.Get("/parents").body}) {
    EXPECT_THAT(page, HasSubstr("9 stars, earned on 3 ")) << "the total of the stars that were recorded this week";
    for (const auto& [stars, name] : starsOfDays) {
      EXPECT_THAT(page, HasSubstr(fmt::format(R"(<b>{}<span class="unseen"> stars</span></b> <span>{})", stars, name)));
    }
  }
  EXPECT_THAT(thisWeek, HasSubstr("3 exercises in"));
  EXPECT_THAT(pat.Get(work, "week=1").body, HasSubstr("11 stars, earned on 1 day")) << "6 + 5 were recorded last week";
}

// A question is only quoted if parents can understand it without its picture.
TEST_F(ServicePagesChildren, MistakesAreQuotedAsTheirQuestions) {
  int hour = 10;  // differs for each exercise, because the services ignore a second one with the same time
  // Sam does an exercise and gets all questions with this text wrong. Returns the parents' page about Sam's work.
  auto makeMistake = [&](int product, const char* section, const std::string& database, const std::string& question) {
    Database packaged(Files::ContentFolder() / "databases" / database, Database::Mode::ReadOnly);
    std::vector<Json> mistakes;
    for (const auto id : packaged.Query<int64_t>("SELECT id FROM Question WHERE question LIKE ?", question)) {
      mistakes.push_back(Json::Parse(fmt::format(R"({{"question_id":{},"attempts":[{{"correct":false}}]}})", id)));
    }
    Save(sam, product,
         fmt::format(R"({{"{}":{{"workDuringWeek":[{{"unixTimestamp":{},"points":5}}]}}}})", section,
                     ToUnixSeconds(StartOfDay(Clock::Local()))));
    ++hour;
    const std::string exercise = fmt::format(R"({{"attempt_date":"2026-03-10 {}:00:00","question_attempts":{}}})", hour,
                                             ToJson(mistakes).Write());
    Data("recordexerciseattempt", As(sam, product) + R"(,"exercise":)" + exercise);
    return pat.Get("/parents/children/101").body;
  };
  pat.SignIn("pat@example.org", "Kites-42");
  EXPECT_THAT(makeMistake(maths, "maths", "questionsMaths.db", "A leap year has 365 days."),
              HasSubstr("1 mistake, in:<ul class=\"questions\"><li>True or false: A leap year has 365 days.</li>"))
      << "without the first words, this would read like the child's mistake";
  EXPECT_THAT(makeMistake(tables, "tables", "questionsTables.db", "… = 12"), HasSubstr("1 mistake</li>"))
      << "this means nothing without its picture";
  EXPECT_THAT(makeMistake(english, "english", "questionsEnglish.db", "#sun What is its first letter?"),
              HasSubstr("1 mistake</li>"))
      << "the same question is asked about other pictures";
  const std::string sounds = "Tick-tock, tick-tock! What can you hear?";
  EXPECT_THAT(makeMistake(english, "english", "questionsEnglish.db", sounds), HasSubstr("<li>" + sounds + "</li>"))
      << "the text says what the child hears";
  EXPECT_THAT(makeMistake(spelling, "spell", "questionsSpell.db", "man"),
              HasSubstr("such as:<ul class=\"questions\"><li>man</li></ul>"))
      << "Sam got this word wrong twice, because the test repeats it, but it's only quoted once";
}

TEST_F(ServicePagesChildren, LevelMatchesWhatTheAppWillUse) {
  pat.SignIn("pat@example.org", "Kites-42");
  constexpr int64_t longBreak = 60 * 86400;
  const std::string afterBreak = fmt::format(R"("lastExerciseCompletedTimestamp":{})", pat.time - longBreak - 1);
  const struct {
    std::string section;
    bool isTestAskedFor;
    std::string text, button;
  } cases[] = {
      {R"("assessmentDone":false)", false, "No level yet.", ""},
      {R"("kelvraAge":"7.5","previousAge":"6.1")", false, "Learning age 7.5", "find-level"},
      {R"("previousAge":"7.5")", true, "The level test comes next.", "keep-level"},
      // The test was cancelled, but the app hasn't been opened since.
      {R"("previousAge":"7.5")", false, "Learning age 7.5", "find-level"},
      {R"("kelvraAge":"7.5",)" + afterBreak, false, "It has been a while, so the level test comes next.", ""},
      {R"("previousAge":"7.5",)" + afterBreak, true, "It has been a while, so the level test comes next.", ""},
  };
  for (const auto& [section, isTestAskedFor, text, button] : cases) {
    service->Change([&](Database& store) {
      store.Execute("DELETE FROM Reassessment");
      if (isTestAskedFor) store.Insert(Services::Reassessment{sam, maths, "a"});
      store.InsertOrReplace(Services::Document{sam, R"({"maths":{)" + section + "}}"});
    });
    const std::string page = pat.Get("/parents/children/101/goals").body;
    EXPECT_THAT(page, HasSubstr("<span>" + text + "</span>")) << section;
    for (const std::string name : {"find-level", "keep-level"}) {
      EXPECT_EQ(page.contains("name=\"" + name + "\""), name == button) << section;
    }
  }
}

TEST_F(ServicePagesChildren, DamagedDocumentDoesntBreakAnyPage) {
  pat.SignIn("pat@example.org", "Kites-42");
  const int64_t today = ToUnixSeconds(StartOfDay(Clock::Local()));
  const std::string days = fmt::format(R"([{{"unixTimestamp":{0},"points":2147483647,"exercises":[
      {{"timeSpent":2147483647,"topic":1001,"exerciseTypeId":2}},{{"timeSpent":2147483647}},"x"]}},
      {{"unixTimestamp":-9223372036854775807}},{{"unixTimestamp":9223372036854775807}},7])",
                                       today);
  const std::string withImpossibleValues =
      R"({"workDuringWeek":)" + days + R"(,"kelvraAge":"nan","totalStarsEarned":2147483647,"targetStars":-5})";
  const std::string withWrongTypes = R"({"workDuringWeek":"x","kelvraAge":[],"points":{}})";
  for (const std::string& section : {withImpossibleValues, withWrongTypes, std::string("[]")}) {
    const Services::Document damaged{sam, R"({"maths":)" + section + R"(,"english":)" + section + "}"};
    service->Change([&](Database& store) { store.InsertOrReplace(damaged); });
    for (const std::string page : {"", "/goals", "/assignments", "/rewards", "/details", "/delete"}) {
      EXPECT_EQ(pat.Get("/parents/children/101" + page, "week=99&subject=x").status, 200) << page << section;
    }
    EXPECT_EQ(pat.Get("/parents").status, 200);
  }
}

// --- Rewards

// The page was opened before the child bought the reward.
TEST_F(ServicePagesChildren, BoughtRewardCannotBeDeleted) {
  pat.SignIn("pat@example.org", "Kites-42");
  const std::string page = "/parents/children/101/rewards";
  pat.Post(page, "reward=A+trip&stars=5");
  auto rewards = [&] { return Data("getinitialdata", As(sam, maths))["rewards"]; };
  const std::string id = Each(rewards(), "id");
  Data("updaterewardstatus", As(sam) + R"(,"reward_id":)" + id);
  const std::string claimed = "2", given = "3";
  EXPECT_EQ(pat.Post(page, "remove=" + id).status, 422);
  EXPECT_EQ(Each(rewards(), "reward_status_id"), claimed);
  pat.Post(page, "given=" + id);
  EXPECT_EQ(Each(rewards(), "reward_status_id"), given);
}

TEST_F(ServicePagesChildren, NewRewardReplacesTheOneGivenFirst) {
  pat.SignIn("pat@example.org", "Kites-42");
  auto setStatus = [&](int32_t id, int status, const std::string& time) {
    service->Change([&](Database& store) {
      store.InsertOrReplace(Services::PromisedReward{
          .id = id, .child_id = sam, .stars_required = 5, .reward_status_id = status, .updated_at = time});
    });
  };
  using enum Services::PromisedReward::Status;
  for (int id = 1; id <= 50; ++id) setStatus(id, id % 2 == 0 ? Promised : Claimed, "2026-03-01 09:00:00");
  auto promise = [&] { return pat.Post("/parents/children/101/rewards", "reward=Pancakes&stars=5").status; };
  EXPECT_EQ(promise(), 422) << "the list is full, and no reward has been given yet";

  setStatus(20, Given, "2026-03-09 09:00:00");
  setStatus(30, Given, "2026-03-08 09:00:00");
  EXPECT_EQ(promise(), 303);
  const Json rewards = Data("getinitialdata", As(sam))["rewards"];
  EXPECT_EQ(rewards.Size(), 50u);
  const std::string ids = " " + Each(rewards, "id") + " ";
  EXPECT_THAT(ids, AllOf(HasSubstr(" 20 "), Not(HasSubstr(" 30 "))));
}

// --- Details

TEST_F(ServicePagesChildren, OpenAppStillWorksAfterTheChildWasRenamed) {
  pat.SignIn("pat@example.org", "Kites-42");
  pat.Post("/parents/children/101/details", "first_name=Samira&username=samira7");
  EXPECT_EQ(SignIn("sam7", nullptr, "token-101").Get("first_name", ""), "Samira");
  EXPECT_TRUE(SignIn("sam7", "apples").IsNull());
  EXPECT_EQ(SignIn("samira7", "apples").Get("id", 0), sam);
}

TEST_F(ServicePagesChildren, ChildCanBeHiddenFromTheClassButNotFromTheFamily) {
  Ask("assignparent", R"("student_id":104,"api_token":"token-104","parent_email":"pat@example.org",
      "parent_password":"Kites-42","parent_user_id":null,"parent_api_token":null)");
  pat.SignIn("pat@example.org", "Kites-42");
  auto friendsOf = [&](int child) {
    return Each(Data("getleaderboarddata", As(child) + R"(,"with_family":true,"with_class":true)"), "id");
  };
  EXPECT_THAT(friendsOf(ann), HasSubstr("104"));
  EXPECT_THAT(pat.Get("/parents/children/104/details").body, AllOf(HasSubstr("Hill School"), HasSubstr("Class 3")));

  pat.Post("/parents/children/104/details", "class=closed");
  EXPECT_THAT(friendsOf(ann), Not(HasSubstr("104")));
  EXPECT_EQ(friendsOf(kim), "104 101") << "only Kim and Sam, who are now in one family";
  EXPECT_FALSE(Data("getinitialdata", As(kim))["settings"].Get("newsfeed_unlocked", true));

  pat.Post("/parents/children/104/details", "class=open");
  EXPECT_THAT(friendsOf(ann), HasSubstr("104"));
}
