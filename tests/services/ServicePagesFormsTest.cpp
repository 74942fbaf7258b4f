// Tests forms on the parents' pages that are refused, late, or sent twice.
#include "ServicePagesFixture.h"

using testing::HasSubstr, testing::Not;

class ServicePagesForms : public ServicePagesFixture {};

TEST_F(ServicePagesForms, InvalidDetailsAreRejectedWithAReason) {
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
      {account, "password=Kites-42&email=pat%40example", "Please check the email address."},
      {account, "password=Kites-42&email=zo%C3%AB%40example.org", ""},
  };
  for (const auto& [page, fields, reason] : cases) {
    const Services::Answer answer = pat.Post(page, fields);
    const int expectedStatus = reason.empty() ? 303 : 422;
    EXPECT_EQ(answer.status, expectedStatus) << fields;
    EXPECT_THAT(answer.body, HasSubstr(reason));
  }
}

TEST_F(ServicePagesForms, PageOfARefusedFormStillOpensAfterCorrectingIt) {
  pat.SignIn("pat@example.org", "Kites-42");
  const std::string account = "/parents/account";
  EXPECT_EQ(pat.Post(account, "password=Kites-42&email=pat%40example").status, 422);
  EXPECT_EQ(pat.Post(account, "password=Kites-42&email=zo%C3%AB%40example.org").status, 303);
  EXPECT_EQ(pat.Get(account, "refused").status, 200) << "the browser's Back button leads there";
}

// If a form is refused, the page shows it again, but with an empty password field.
TEST_F(ServicePagesForms, ParentIsRemindedToTypeALostPasswordAgain) {
  pat.SignIn("pat@example.org", "Kites-42");
  const std::string details = "/parents/children/101/details";
  const std::string takenName = "first_name=Sam&username=kim8";
  const std::string reminder = "The new password hasn't been saved. Type it again.";
  EXPECT_THAT(pat.Post(details, takenName + "&password=otter4").body, HasSubstr(reminder));
  // The shown form has the hidden field "lost_password". The parent chooses another name, which is also taken.
  EXPECT_THAT(pat.Post(details, takenName + "&password=&lost_password=yes").body, HasSubstr(reminder));
  EXPECT_THAT(pat.Post(details, takenName + "&password=").body, Not(HasSubstr(reminder))) << "there was no password";
}

TEST_F(ServicePagesForms, LateFormExplainsWhyItWasLost) {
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

TEST_F(ServicePagesForms, DoubleClickOnAButtonCountsOnce) {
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

// Within a minute, it would be the second click of a double click.
TEST_F(ServicePagesForms, SameFormCountsAgainAfterSomeMinutes) {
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

// The browser's Back button brings back an old form with its hidden fields.
TEST_F(ServicePagesForms, FormCanBeSentAgainWithNewEntries) {
  pat.SignIn("pat@example.org", "Kites-42");
  const std::string goals = "/parents/children/101/goals";
  const std::string hiddenFields = pat.HiddenFields(goals);
  for (const int stars : {45, 60, 45}) {
    const Services::Request form = Visitor::Form(goals, hiddenFields + "&stars-maths=" + std::to_string(stars));
    EXPECT_EQ(LeadsTo(pat.Send(form)), goals + "?done=saved");
    EXPECT_EQ(Data("getinitialdata", As(sam))["user_goal"]["101"]["goal"].Get("target_stars", 0), stars);
  }
}
