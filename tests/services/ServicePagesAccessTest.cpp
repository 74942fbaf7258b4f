// Tests who can open and change the parents' pages, and what strangers may try.
#include "ServicePagesFixture.h"

using testing::HasSubstr, testing::Not;

class ServicePagesAccess : public ServicePagesFixture {};

TEST_F(ServicePagesAccess, EveryAddressThatTheAppOpensLeadsToAPage) {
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

TEST_F(ServicePagesAccess, StrangersCannotSeeOrChangeAnything) {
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

TEST_F(ServicePagesAccess, UnknownChildHasNoPage) {
  pat.SignIn("pat@example.org", "Kites-42");
  EXPECT_EQ(pat.Get("/parents/children/0").status, 404);
}

TEST_F(ServicePagesAccess, FormsAreOnlyAcceptedFromTheirOwnPage) {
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

// --- Signing in

TEST_F(ServicePagesAccess, ParentIsSignedOutAfterHalfAnHour) {
  pat.SignIn("pat@example.org", "Kites-42");
  EXPECT_THAT(pat.Get("/parents").body, HasSubstr("Sam"));
  pat.time += afterSession;
  EXPECT_THAT(LeadsTo(pat.Get("/parents")), HasSubstr("/parents/sign-in"));
}

TEST_F(ServicePagesAccess, SigningInReplacesTheCookie) {
  pat.Get("/parents/sign-in");
  const std::string cookieBefore = pat.cookie;
  pat.SignIn("pat@example.org", "Kites-42");
  EXPECT_NE(pat.cookie, cookieBefore) << "anyone who knew the old cookie would be signed in, too";
}

TEST_F(ServicePagesAccess, CookieIsOnlySentToThesePages) {
  const Services::Answer answer = stranger.Get("/parents/sign-in");
  std::string cookies;
  for (const auto& [name, value] : answer.headers)
    if (name == "Set-Cookie") cookies += value;
  EXPECT_THAT(cookies,
              testing::MatchesRegex("kelvra-parents-8099=[0-9a-f]+; Path=/parents; HttpOnly; SameSite=Strict"));
}

TEST_F(ServicePagesAccess, ABrowserWithoutCookiesIsToldWhyItCannotSignIn) {
  const std::string page = "/parents/sign-in";
  const std::string form = "token=" + stranger.Token(page) + "&email=pat@example.org&password=Kites-42";
  stranger.cookie = "";  // the browser was closed in the meantime
  EXPECT_THAT(stranger.Send(Visitor::Form(page, form)).body, HasSubstr("This page was open for a long time."));
  Visitor withoutCookies{.service = *service, .keepsCookies = false};
  EXPECT_THAT(withoutCookies.SignIn("pat@example.org", "Kites-42").body, HasSubstr("These pages need cookies."));
  Visitor onTheNextDay{*service};  // opens the address of the wrong-password page from the browser's history
  EXPECT_THAT(onTheNextDay.Get(page, "refused").body, Not(HasSubstr("These pages need cookies.")));
}

TEST_F(ServicePagesAccess, SigningInNeverRedirectsToAnotherSite) {
  for (const std::string target :
       {"https%3A%2F%2Fevil.example", "%2F%2Fevil.example", "%2Fparents%2F%2F%0D%0ASet-Cookie"}) {
    const std::string form = "email=pat@example.org&password=Kites-42&to=" + target;
    EXPECT_EQ(LeadsTo(stranger.Post("/parents/sign-in", form)), "/parents") << target;
  }
  EXPECT_EQ(LeadsTo(stranger.Post("/parents/sign-in", "email=pat@example.org&password=Kites-42&to=%2Fparents%2Fpin")),
            "/parents/pin");
}

// --- Passwords

// A child may find these pages with a parent still signed in, and mustn't be able to change the PIN or the address.
TEST_F(ServicePagesAccess, ChangingThePinOrAddressNeedsThePassword) {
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

// The limit counts all attempts, on the pages and in the app.
TEST_F(ServicePagesAccess, TenWrongPasswordsLockTheAccountForAMinute) {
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

TEST_F(ServicePagesAccess, NewPasswordUnlocksTheAccountAndSignsOthersOut) {
  ASSERT_EQ(LeadsTo(stranger.SignIn("pat@example.org", "Kites-42")), "/parents");
  for (int i = 0; i < 10; ++i) pat.SignIn("pat@example.org", "forgotten");
  ASSERT_TRUE(service->SetPassword("pat@example.org", "Melon-123"));
  EXPECT_EQ(LeadsTo(pat.SignIn("pat@example.org", "Melon-123")), "/parents");
  EXPECT_THAT(LeadsTo(stranger.Get("/parents")), HasSubstr("/parents/sign-in")) << "this used the old password";
}
