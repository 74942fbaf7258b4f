// Tests the parents' pages request by request: what strangers may try, and what mustn't be lost. ParentsTest goes
// through the pages in a browser.
#include "ServiceTest.h"
#include "engine/scenes/Siblings.h"
#include "engine/values/JsonRecords.h"
#include "support/TemporaryFolder.h"

using testing::AllOf, testing::HasSubstr, testing::Not;

class ServicePages : public ServiceTest {
 protected:
  static constexpr int afterSession = 31 * 60;  // parents are signed out after half an hour

  // A browser with its cookie.
  struct Visitor {
    Services::Service& service;
    std::string cookie = {};
    int64_t time = 1773154800;
    bool keepsCookies = true;

    // If a form is refused, returns the page that says why.
    Services::Answer Send(Services::Request request) {
      request.host = "127.0.0.1:8099";
      request.cookie = cookie;
      request.unixSeconds = time;
      const Services::Answer answer = service.Respond(request);
      for (const auto& [name, value] : answer.headers) {
        if (name == "Set-Cookie" && keepsCookies) cookie = value.substr(0, value.find(';'));
      }

      const std::string nextPage = LeadsTo(answer);
      const size_t refusal = nextPage.find("?refused");
      const bool isRefused = refusal != nextPage.npos;
      return isRefused ? Get(request.path, nextPage.substr(refusal + 1)) : answer;
    }
    Services::Answer Get(const std::string& path, const std::string& query = "") {
      return Send({.method = "GET", .path = path, .query = query});
    }
    // Sends a form with the token that the page has just given out.
    Services::Answer Post(const std::string& path, const std::string& fields) {
      return Send(Form(path, "token=" + Token(path) + "&" + fields));
    }
    std::string Token(const std::string& path) { return HiddenField(Get(path).body, "token"); }
    // Returns the hidden fields of the page's form, as the browser would send them.
    std::string HiddenFields(const std::string& path) {
      const std::string page = Get(path).body;
      return "token=" + HiddenField(page, "token") + "&form=" + HiddenField(page, "form");
    }
    // Returns the value from the page's last form, or "" if there's no such field.
    static std::string HiddenField(const std::string& page, const std::string& name) {
      const std::string beginning = "name=\"" + name + "\" value=\"";
      const size_t field = page.rfind(beginning);
      if (field == page.npos) return "";
      const size_t start = field + beginning.size();
      return page.substr(start, page.find('"', start) - start);
    }
    static Services::Request Form(const std::string& path, const std::string& fields) {
      return {.path = path,
              .contentType = "application/x-www-form-urlencoded",
              .origin = "http://127.0.0.1:8099",
              .body = fields};
    }
    Services::Answer SignIn(const std::string& email, const std::string& password) {
      return Post("/parents/sign-in", "email=" + email + "&password=" + password);
    }
  };
  static std::string LeadsTo(const Services::Answer& answer) {
    for (const auto& [name, value] : answer.headers) {
      if (name == "Location") return value;
    }
    return "";
  }
  std::string NameOfSam() { return SignIn("sam7", "apples").Get("first_name", ""); }

  Visitor pat{*service}, stranger{*service};
};

TEST_F(ServicePages, EveryAddressThatTheAppOpensLeadsToAPage) {
  const std::pair<std::string, std::string> addresses[] = {
      {"/", "Sign in"},
      {"/login", "Sign in"},
      {"/password/reset", "Forgotten password"},
      {"/account/parentdelete?app=maths&parent_user_id=201", "Sign in"},
      {"/account/studentdelete?app=maths&student_user_id=101", "Sign in"},
      {"/for-schools", "For teachers"},
      {"/terms-of-use/", "Terms"},
      {"/us/terms-and-conditions", "Terms"},
      {"/privacy-policy", "Privacy"},
      {"/us/privacy-policy", "Privacy"},
      {"/sso/initiate/google/maths", "Signing in with Google"},
  };
  auto open = [&](const std::string& address) {
    const size_t questionMark = address.find('?');
    if (questionMark == address.npos) return stranger.Get(address);
    return stranger.Get(address.substr(0, questionMark), address.substr(questionMark + 1));
  };
  for (const auto& [address, title] : addresses) {
    Services::Answer answer = open(address);
    for (int redirections = 0; redirections < 3 && !LeadsTo(answer).empty(); ++redirections)
      answer = open(LeadsTo(answer));
    EXPECT_EQ(answer.status, 200);
    EXPECT_THAT(answer.body, HasSubstr("<h1>")) << title;
    EXPECT_THAT(answer.body, HasSubstr(title));
  }
}

TEST_F(ServicePages, StrangersCannotSeeOrChangeAnything) {
  Data("registerparent", R"("first_name":"Max","last_name":"","email":"max@example.org","password":"Boats-77")");
  ASSERT_EQ(LeadsTo(stranger.SignIn("max@example.org", "Boats-77")), "/parents/pin");
  Visitor nobody{*service};
  for (const std::string page : {"", "/goals", "/assignments", "/rewards", "/details", "/delete"}) {
    const std::string address = "/parents/children/101" + page;
    EXPECT_THAT(LeadsTo(nobody.Get(address)), HasSubstr("/parents/sign-in?to=")) << page;
    const Services::Answer answer = stranger.Get(address);
    EXPECT_EQ(answer.status, 404) << page;
    EXPECT_THAT(answer.body, Not(HasSubstr("Sam")));

    const std::string form = "token=" + stranger.Token("/parents/pin") +
                             "&first_name=Hacked&username=sam7&class=closed&reward=x&stars=1&password=Boats-77";
    for (Visitor* visitor : {&nobody, &stranger}) visitor->Send(Visitor::Form(address, form));
  }
  EXPECT_EQ(NameOfSam(), "Sam");
}

TEST_F(ServicePages, FormsAreOnlyAcceptedFromTheirOwnPage) {
  ASSERT_EQ(LeadsTo(pat.SignIn("pat@example.org", "Kites-42")), "/parents");
  const std::string page = "/parents/children/101/details";
  const std::string fields = "&first_name=Hacked&username=sam7";
  auto form = [&](const std::string& body) { return Visitor::Form(page, body); };
  const Services::Request validForm = form("token=" + pat.Token(page) + fields);

  Services::Request ofOtherSite = validForm;
  ofOtherSite.origin = "http://evil.example";
  Services::Request ofNoSite = validForm;
  ofNoSite.origin = "";
  Services::Request ofOtherPort = validForm;
  ofOtherPort.origin = "http://127.0.0.1:8098";
  Services::Request asJson = validForm;
  asJson.contentType = "application/json";
  const Services::Request withoutToken = form(fields);
  const Services::Request withEmptyToken = form("token=" + fields);
  const Services::Request withStrangersToken = form("token=" + stranger.Token("/parents/sign-in") + fields);
  for (const auto& request :
       {ofOtherSite, ofNoSite, ofOtherPort, asJson, withoutToken, withEmptyToken, withStrangersToken}) {
    EXPECT_GE(pat.Send(request).status, 400) << request.body;
    EXPECT_EQ(NameOfSam(), "Sam");
  }

  EXPECT_EQ(pat.Send(validForm).status, 303);
  EXPECT_EQ(NameOfSam(), "Hacked");
}

TEST_F(ServicePages, CookieIsOnlySentToThesePages) {
  const Services::Answer answer = stranger.Get("/parents/sign-in");
  std::string cookies;
  for (const auto& [name, value] : answer.headers)
    if (name == "Set-Cookie") cookies += value;
  EXPECT_THAT(cookies,
              testing::MatchesRegex("kelvra-parents-8099=[0-9a-f]+; Path=/parents; HttpOnly; SameSite=Strict"));
}

TEST_F(ServicePages, SigningInReplacesTheCookie) {
  pat.Get("/parents/sign-in");
  const std::string cookieBefore = pat.cookie;
  pat.SignIn("pat@example.org", "Kites-42");
  EXPECT_NE(pat.cookie, cookieBefore) << "anyone who knew the old cookie would be signed in, too";
}

TEST_F(ServicePages, ParentIsSignedOutAfterHalfAnHour) {
  pat.SignIn("pat@example.org", "Kites-42");
  EXPECT_THAT(pat.Get("/parents").body, HasSubstr("Sam"));
  pat.time += afterSession;
  EXPECT_THAT(LeadsTo(pat.Get("/parents")), HasSubstr("/parents/sign-in"));
}

TEST_F(ServicePages, ABrowserWithoutCookiesIsToldWhyItCannotSignIn) {
  const std::string page = "/parents/sign-in";
  const std::string form = "token=" + stranger.Token(page) + "&email=pat@example.org&password=Kites-42";
  stranger.cookie = "";  // the browser was closed in the meantime
  EXPECT_THAT(stranger.Send(Visitor::Form(page, form)).body, HasSubstr("This page was open for a long time."));
  Visitor withoutCookies{.service = *service, .keepsCookies = false};
  EXPECT_THAT(withoutCookies.SignIn("pat@example.org", "Kites-42").body, HasSubstr("These pages need cookies."));
  Visitor onTheNextDay{*service};  // opens the address of the wrong-password page from the browser's history
  EXPECT_THAT(onTheNextDay.Get(page, "refused").body, Not(HasSubstr("These pages need cookies.")));
}

// The limit counts all attempts, on the pages and in the app.
TEST_F(ServicePages, TenWrongPasswordsLockTheAccountForAMinute) {
  const std::string asParent = R"("email":"pat@example.org","user_id":null,"login_token":null,"product_id":1,)";
  // These are ten attempts: one here, and three in each round.
  EXPECT_EQ(stranger.SignIn("pat@example.org", "Kites-40").status, 422);
  for (int round = 0; round < 3; ++round) {
    EXPECT_EQ(stranger.SignIn("pat@example.org", "Kites-41").status, 422);
    EXPECT_FALSE(
        Data("authenticateparent", asParent + R"("password":"Kites-43","api_token":null)").Get("authenticated", true));
    EXPECT_NE(Refusal("assignparent", R"("student_id":104,"api_token":"token-104","parent_email":"pat@example.org",
                      "parent_password":"Kites-43","parent_user_id":null,"parent_api_token":null)"),
              "");
  }

  EXPECT_THAT(pat.SignIn("pat@example.org", "Kites-42").body, HasSubstr("Wait a minute"));
  EXPECT_THAT(Refusal("authenticateparent", asParent + R"("password":"Kites-42","api_token":null)"),
              HasSubstr("Wait a minute"));
  EXPECT_TRUE(
      Data("authenticateparent", asParent + R"("password":null,"api_token":"token-201")").Get("authenticated", false))
      << "an open app stays signed in";
  EXPECT_EQ(NameOfSam(), "Sam");
  pat.time += 60;
  EXPECT_EQ(LeadsTo(pat.SignIn("pat@example.org", "Kites-42")), "/parents");
}

TEST_F(ServicePages, NewPasswordUnlocksTheAccountAndSignsOthersOut) {
  ASSERT_EQ(LeadsTo(stranger.SignIn("pat@example.org", "Kites-42")), "/parents");
  for (int i = 0; i < 10; ++i) pat.SignIn("pat@example.org", "forgotten");
  ASSERT_TRUE(service->SetPassword("pat@example.org", "Melon-123"));
  EXPECT_EQ(LeadsTo(pat.SignIn("pat@example.org", "Melon-123")), "/parents");
  EXPECT_THAT(LeadsTo(stranger.Get("/parents")), HasSubstr("/parents/sign-in")) << "this used the old password";
}

TEST_F(ServicePages, DoubleClickOnAButtonCountsOnce) {
  const std::string rewards = "/parents/children/101/rewards";
  const std::string deletion = "/parents/account/delete";
  auto sendTwice = [&](const std::string& path, const std::string& fields) {
    const std::string form = pat.HiddenFields(path) + "&" + fields;
    const std::string nextPage = LeadsTo(pat.Send(Visitor::Form(path, form)));
    EXPECT_EQ(LeadsTo(pat.Send(Visitor::Form(path, form))), nextPage);
    return nextPage;
  };
  EXPECT_EQ(sendTwice("/parents/sign-in", "email=pat@example.org&password=Kites-42"), "/parents");
  EXPECT_EQ(sendTwice(rewards, "reward=A+trip&stars=5"), rewards + "?done=reward");
  EXPECT_EQ(Each(Data("getinitialdata", As(sam))["rewards"], "reward"), "A trip");
  EXPECT_EQ(sendTwice(deletion, "password=Kites-42"), "/parents/sign-in?done=deleted");
}

// The browser's Back button brings back an old form with its hidden fields.
TEST_F(ServicePages, FormCanBeSentAgainWithNewEntries) {
  pat.SignIn("pat@example.org", "Kites-42");
  const std::string goals = "/parents/children/101/goals";
  const std::string hiddenFields = pat.HiddenFields(goals);
  for (const int stars : {45, 60, 45}) {
    const Services::Request form = Visitor::Form(goals, hiddenFields + "&stars-maths=" + std::to_string(stars));
    EXPECT_EQ(LeadsTo(pat.Send(form)), goals + "?done=saved");
    EXPECT_EQ(Data("getinitialdata", As(sam))["user_goal"]["101"]["goal"].Get("target_stars", 0), stars);
  }
}

// Within a minute, it would be the second click of a double click.
TEST_F(ServicePages, SameFormCountsAgainAfterSomeMinutes) {
  pat.SignIn("pat@example.org", "Kites-42");
  const std::string goals = "/parents/children/101/goals";
  const Services::Request levelTest = Visitor::Form(goals, pat.HiddenFields(goals) + "&find-level=maths");
  auto isTestAskedFor = [&] { return Data("getinitialdata", As(sam))["reassessment"].Get("in_reassessment", false); };
  for (int test = 0; test < 2; ++test) {
    pat.Send(levelTest);
    EXPECT_TRUE(isTestAskedFor());
    Data("setreassessment", As(sam) + R"(,"enter_reassessment":false,"kelvra_age":null,"assessment_uuid":null)");
    EXPECT_FALSE(isTestAskedFor());
    pat.time += 10 * 60;
  }
}

// A child may find these pages with a parent still signed in, and mustn't be able to change the PIN or the address.
TEST_F(ServicePages, ChangingThePinOrAddressNeedsThePassword) {
  auto isPinAccepted = [&](const std::string& pin) {
    return Data("unlockadultbypin", As(sam) + R"(,"pin":")" + pin + "\"").Get("authenticated", false);
  };
  const struct {
    std::string page, change, nextPage;
  } changes[] = {{"/parents/pin", "pin=2468", "/parents?done=pin"},
                 {"/parents/account", "email=sam%40example.org", "/parents/account?done=saved"}};
  pat.SignIn("pat@example.org", "Kites-42");
  for (const auto& [page, change, nextPage] : changes) {
    for (const std::string password : {"", "&password=", "&password=Kites-43"}) {
      EXPECT_EQ(pat.Post(page, change + password).status, 422) << change << password;
    }
    EXPECT_TRUE(isPinAccepted("1234"));
    EXPECT_EQ(stranger.SignIn("pat@example.org", "Kites-42").status, 303);
  }

  for (const auto& [page, change, nextPage] : changes) {
    EXPECT_EQ(LeadsTo(pat.Post(page, change + "&password=Kites-42")), nextPage);
  }
  EXPECT_TRUE(isPinAccepted("2468"));
  EXPECT_EQ(stranger.SignIn("sam@example.org", "Kites-42").status, 303);

  Data("registerparent", R"("first_name":"Max","last_name":"","email":"max@example.org","password":"Boats-77")");
  stranger.SignIn("max@example.org", "Boats-77");
  EXPECT_EQ(LeadsTo(stranger.Post("/parents/pin", "pin=2468")), "/parents?done=pin")
      << "the first PIN doesn't need the password";
}

TEST_F(ServicePages, LateFormExplainsWhyItWasLost) {
  const std::string goals = "/parents/children/101/goals", signIn = "/parents/sign-in";
  // Opens the form, ends the session, and then sends the form. Returns the page that follows.
  auto sendFormAfter = [&](const std::function<void()>& endSession) {
    pat.SignIn("pat@example.org", "Kites-42");
    const std::string token = "token=" + pat.Token(goals);
    endSession();
    const std::string address = LeadsTo(pat.Send(Visitor::Form(goals, token + "&stars-maths=45")));
    EXPECT_THAT(address, HasSubstr("goals"));
    return pat.Get(signIn, address.substr(address.find('?') + 1)).body;
  };
  EXPECT_THAT(sendFormAfter([&] { pat.time += afterSession; }),
              HasSubstr("Please sign in, then fill in the form again."));
  EXPECT_THAT(sendFormAfter([&] { pat.Post("/parents/sign-out", ""); }), HasSubstr("You are signed out."));

  pat.SignIn("pat@example.org", "Kites-42");
  EXPECT_THAT(pat.Get(signIn, "done=signed-out").body, Not(HasSubstr("signed out")))
      << "after pressing Back in the browser";
}

TEST_F(ServicePages, InvalidDetailsAreRejectedWithAReason) {
  pat.SignIn("pat@example.org", "Kites-42");
  const std::string details = "/parents/children/101/details", account = "/parents/account";
  const struct {
    std::string page, fields;
    std::string reason;  // "" if the change is accepted
  } cases[] = {
      {details, "username=sam7&first_name=+", "Please fill in a first name."},
      {details, "username=sam7&first_name=Sam&date_of_birth=1850-01-01", "from 2008 to 2023"},
      {details, "username=sam7&first_name=Sam&date_of_birth=2030-01-01", "from 2008 to 2023"},
      {details, "username=sam7&first_name=Sam&date_of_birth=", "Please fill in a date of birth."},
      {details, "username=sam7&first_name=Sam&date_of_birth=2023-12-31", ""},
      {details, "username=kim8&first_name=Sam", "This username is taken."},
      {account, "password=Kites-42&email=pat%40example", "That is not an email address."},
      {account, "password=Kites-42&email=zo%C3%AB%40example.org", ""},
  };
  for (const auto& [page, fields, reason] : cases) {
    const Services::Answer answer = pat.Post(page, fields);
    const int expectedStatus = reason.empty() ? 303 : 422;
    EXPECT_EQ(answer.status, expectedStatus) << fields;
    EXPECT_THAT(answer.body, HasSubstr(reason));
  }
}

// If a form is refused, the page shows it again, but with an empty password field.
TEST_F(ServicePages, ParentIsRemindedToTypeALostPasswordAgain) {
  pat.SignIn("pat@example.org", "Kites-42");
  const std::string details = "/parents/children/101/details";
  const std::string takenName = "first_name=Sam&username=kim8";
  const std::string reminder = "The new password hasn't been saved. Type it again.";
  EXPECT_THAT(pat.Post(details, takenName + "&password=otter4").body, HasSubstr(reminder));
  // The shown form has the hidden field "lost". The parent chooses another name, which is also taken.
  EXPECT_THAT(pat.Post(details, takenName + "&password=&lost=yes").body, HasSubstr(reminder));
  EXPECT_THAT(pat.Post(details, takenName + "&password=").body, Not(HasSubstr(reminder))) << "there was no password";
}

TEST_F(ServicePages, PageOfARefusedFormStillOpensAfterCorrectingIt) {
  pat.SignIn("pat@example.org", "Kites-42");
  const std::string account = "/parents/account";
  EXPECT_EQ(pat.Post(account, "password=Kites-42&email=pat%40example").status, 422);
  EXPECT_EQ(pat.Post(account, "password=Kites-42&email=zo%C3%AB%40example.org").status, 303);
  EXPECT_EQ(pat.Get(account, "refused").status, 200) << "the browser's Back button leads there";
}

TEST_F(ServicePages, UnknownChildHasNoPage) {
  pat.SignIn("pat@example.org", "Kites-42");
  EXPECT_EQ(pat.Get("/parents/children/0").status, 404);
}

TEST_F(ServicePages, SigningInNeverRedirectsToAnotherSite) {
  for (const std::string target :
       {"https%3A%2F%2Fevil.example", "%2F%2Fevil.example", "%2Fparents%2F%2F%0D%0ASet-Cookie"}) {
    const std::string form = "email=pat@example.org&password=Kites-42&to=" + target;
    EXPECT_EQ(LeadsTo(stranger.Post("/parents/sign-in", form)), "/parents") << target;
  }
  EXPECT_EQ(LeadsTo(stranger.Post("/parents/sign-in", "email=pat@example.org&password=Kites-42&to=%2Fparents%2Fpin")),
            "/parents/pin");
}

TEST_F(ServicePages, NamesAreEscaped) {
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

TEST_F(ServicePages, DamagedDocumentDoesntBreakAnyPage) {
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

// After a missed day, the app records the next exercise under that day. The page must show the real day, but keep the
// app's total for the week.
TEST_F(ServicePages, ExerciseIsShownOnTheDayItWasDone) {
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
TEST_F(ServicePages, MistakesAreQuotedAsTheirQuestions) {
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

// The page was opened before the child bought the reward.
TEST_F(ServicePages, BoughtRewardCannotBeDeleted) {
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

TEST_F(ServicePages, NewRewardReplacesTheOneGivenFirst) {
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

TEST_F(ServicePages, LevelMatchesWhatTheAppWillUse) {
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

TEST_F(ServicePages, ParentsChangesReachTheAppWithItsNextCall) {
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

TEST_F(ServicePages, OpenAppStillWorksAfterTheChildWasRenamed) {
  pat.SignIn("pat@example.org", "Kites-42");
  pat.Post("/parents/children/101/details", "first_name=Samira&username=samira7");
  EXPECT_EQ(SignIn("sam7", nullptr, "token-101").Get("first_name", ""), "Samira");
  EXPECT_TRUE(SignIn("sam7", "apples").IsNull());
  EXPECT_EQ(SignIn("samira7", "apples").Get("id", 0), sam);
}

TEST_F(ServicePages, ChildCanBeHiddenFromTheClassButNotFromTheFamily) {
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

TEST_F(ServicePages, DeletingAFamilyRemovesAllItsDataButNobodyElses) {
  Save(sam, maths, R"({"maths":{"totalStarsEarned":50}})");
  Data("recordexerciseattempt", As(sam) + R"(,"exercise":{"attempt_date":"2026-03-10 14:00:00"})");
  Data("recordexerciseattempt", As(kim) + R"(,"exercise":{"attempt_date":"2026-03-10 14:00:00"})");
  pat.SignIn("pat@example.org", "Kites-42");

  const std::string page = "/parents/account/delete";
  EXPECT_THAT(pat.Get(page, "app=maths&account=202").body, Not(HasSubstr("Delete for good")))
      << "the app is using another parent's account";
  EXPECT_EQ(pat.Post(page, "password=Kites-43").status, 422);
  EXPECT_EQ(NameOfSam(), "Sam");

  EXPECT_EQ(pat.Post(page, "password=Kites-42").status, 303);
  service->Change([](Database& store) {
    for (const std::string table : {"Document", "Standing", "Attempt", "Reward", "Report", "StarTarget"}) {
      EXPECT_EQ(*store.QueryFirst<int32_t>("SELECT COUNT(*) FROM " + table + " WHERE child_id = 101"), 0) << table;
    }
    EXPECT_EQ(*store.QueryFirst<int32_t>("SELECT COUNT(*) FROM Account WHERE id IN (101, 201)"), 0);
    EXPECT_EQ(*store.QueryFirst<int32_t>("SELECT COUNT(*) FROM Attempt"), 1) << "Kim's";
  });
  EXPECT_THAT(LeadsTo(pat.Get("/parents")), HasSubstr("/parents/sign-in"));
}

// Hands over the link as a phone does with a web page's link. Another family's child may be using another of our apps.
TEST_F(ServicePages, AppIsNotifiedOfTheDeletionItRequested) {
  const TemporaryFolder home;
  for (const char* app : {"kelvramaths", "kelvraspell"}) std::filesystem::create_directory(home.path / app);
  Services::Service stored({.folder = home.path / "kelvra-services", .hashCost = 1});
  stored.Respond({.path = "/api/registerparent",
                  .body = R"({"first_name":"Jo","last_name":"","email":"jo@example.org","password":"Otters-42"})"});
  Visitor jo{stored};
  jo.SignIn("jo@example.org", "Otters-42");
  Siblings::Listen(home.path / "kelvraspell");
  auto deleteAccount = [&] {
    const std::string page = "/parents/account/delete";
    return jo.Send(Visitor::Form(page, jo.HiddenFields(page) + "&password=Otters-42&app=spell")).status;
  };

  stored.Change([](Database& store) {
    store.Execute("CREATE TRIGGER full BEFORE INSERT ON TakenForm BEGIN SELECT RAISE(ABORT, 'the disk is full'); END");
  });
  EXPECT_EQ(deleteAccount(), 503);
  EXPECT_EQ(Siblings::TakeLinkFromSecondLaunch(), std::nullopt) << "the account still exists";

  stored.Change([](Database& store) { store.Execute("DROP TRIGGER full"); });
  EXPECT_EQ(deleteAccount(), 303);
  EXPECT_EQ(Siblings::TakeLinkFromSecondLaunch(), "kelvra://accountdeletion?account_deleted=1");
  Siblings::StopListening();
}
