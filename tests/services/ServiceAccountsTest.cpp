#include <set>

#include "ServiceTest.h"
#include "services/Secrets.h"

class ServiceAccounts : public ServiceTest {
 protected:
  static std::string NewParent(const std::string& email, const std::string& password = "Boats-77") {
    return fmt::format(R"("first_name":"Jo","last_name":"Moss","email":"{}","password":"{}")", email, password);
  }
  static std::string NewChildOf(const Json& parent) {
    return fmt::format(R"("parent_id":{},"api_token":{},"first_name":"Zoë M","last_name":"","date_of_birth":"")",
                       parent["user_id"].Write(), parent["api_token"].Write());
  }
  static std::string Settings(const std::string& changes) {
    Json settings = Json::Parse("{" + changes + "}");
    for (auto name : {"date_of_birth", "first_name", "last_name", "school_id", "class_id_maths", "class_id_english",
                      "family_id", "username", "password", "parent_first_name", "parent_last_name", "parent_email"}) {
      if (!settings.Has(name)) settings.Set(name, nullptr);
    }
    return R"(,"settings":)" + settings.Write();
  }
  static constexpr char birthdayOfPupils[] = "2018-03-11";
  // Registers a pupil with the class code of Class 3, and returns the reply.
  Json JoinClass3(const std::string& username) {
    const Json details = Data("getdetailsfromclasscode", R"("class_code":"hill3","product_id":1)");
    return Ask("registerschoolstudent",
               fmt::format(R"("username":"{}","password":"owl7","first_name":"Al",
        "last_name":"Ray","date_of_birth":"{}","class_id":{})",
                           username, birthdayOfPupils, details["class_object"].Get("class_id", 0)));
  }
  std::string TryPin(const std::string& who, const std::string& pin) {
    const Json reply = Ask("unlockadultbypin", who + R"(,"pin":")" + pin + "\"");
    return reply["data"].Write() + reply.Get("message", "");
  }
};

TEST_F(ServiceAccounts, ParentNeedsAPasswordAndAnAddressWithoutAnAccount) {
  EXPECT_NE(Refusal("registerparent", NewParent("PAT@example.org")), "") << "Pat has already signed up";
  EXPECT_NE(Refusal("registerparent", NewParent("jo@example.org", /*password=*/"")), "");
  Data("registerparent", NewParent("jo@example.org"));
  EXPECT_FALSE(Data("checkusername", R"("username":"Jo@Example.org")").Get("available", true));
}

TEST_F(ServiceAccounts, FamilyHasAtMostSixChildrenAndTheParentOnlySeesThem) {
  const Json parent = Data("registerparent", NewParent("jo@example.org"));
  constexpr int maxChildren = 6;
  for (int i = 0; i < maxChildren; ++i) Data("registerhomestudent", NewChildOf(parent));
  EXPECT_EQ(Refusal("registerhomestudent", NewChildOf(parent)), "Child limit reached");

  const Json family =
      Data("authenticateparent", R"("email":"JO@example.org","password":"Boats-77","user_id":null,"api_token":null)");
  EXPECT_EQ(Each(family["students"], "first_name"), "Zoë M Zoë M Zoë M Zoë M Zoë M Zoë M");
}

TEST_F(ServiceAccounts, ChildAtHomeGetsAUsernameAndSignsInWithATokenInsteadOfAPassword) {
  const Json parent = Data("registerparent", NewParent("jo@example.org"));
  const Json child = Data("registerhomestudent", NewChildOf(parent));
  const std::string username = child.Get("username", "");
  EXPECT_THAT(username, testing::MatchesRegex("zoem[0-9]+"));
  EXPECT_TRUE(SignIn(username, "", "").IsNull()) << "an empty password isn't the right one";
  EXPECT_EQ(SignIn(username, nullptr, child["api_token"])["family_id"], parent["family_id"]);
}

// Another device may still have a deleted child's tile and work, so no new child may get the same ID.
TEST_F(ServiceAccounts, NewChildComesAfterTheirSiblingsAndNeverGetsADeletedId) {
  const Json parent = Data("registerparent", NewParent("jo@example.org"));
  constexpr size_t maxChildren = 6;
  std::vector<int> family;
  std::set<int> usedIds;
  for (int i = 0; i < 40; ++i) {
    const int id = Data("registerhomestudent", NewChildOf(parent)).Get("user_id", 0);
    const int newestSibling = family.empty() ? 0 : family.back();
    const bool isNewId = usedIds.insert(id).second;
    EXPECT_GT(id, newestSibling);
    EXPECT_TRUE(isNewId) << id;
    family.push_back(id);
    if (family.size() < maxChildren) continue;

    // Makes room for the next child by deleting the oldest and the newest account in turn.
    const bool deletesNewest = i % 2 != 0;
    const auto deleted = deletesNewest ? family.end() - 1 : family.begin();
    service->Change([&](Database& store) { store.Delete<Services::Account>(*deleted); });
    family.erase(deleted);
  }
}

TEST_F(ServiceAccounts, OnlyTheRightPasswordOrTokenSignsIn) {
  const struct {
    const char *what, *name;
    Json password, token;
    bool isLetIn;
  } children[] = {{"the right password", "SAM7", "apples", nullptr, true},
                  {"the right token", "sam7", nullptr, "token-101", true},
                  {"the right password and an empty token", "sam7", "apples", "", true},
                  {"a capital letter too many", "sam7", "Apples", nullptr, false},
                  {"nothing", "sam7", "", "", false},
                  {"Kim's token", "sam7", nullptr, "token-104", false},
                  {"an unknown name", "nobody", "apples", nullptr, false},
                  {"a parent", "pat@example.org", "Kites-42", nullptr, false}};
  for (auto& [what, name, password, token, isLetIn] : children) {
    EXPECT_EQ(SignIn(name, password, token).IsObject(), isLetIn) << what;
  }

  const struct {
    const char *what, *members;
    bool isLetIn;
  } parents[] = {{"the right token", R"("email":null,"password":null,"user_id":"201","api_token":"token-201")", true},
                 {"a child", R"("email":null,"password":null,"user_id":"101","api_token":"token-101")", false},
                 {"nothing", R"("email":"pat@example.org","password":"","user_id":null,"api_token":"")", false}};
  for (auto& [what, members, isLetIn] : parents) {
    EXPECT_EQ(Data("authenticateparent", members).Get("authenticated", !isLetIn), isLetIn) << what;
  }
}

TEST_F(ServiceAccounts, EveryCallNeedsTheChildsOwnToken) {
  for (auto operation : {"updatemysettings", "getschools", "unlockadultbypin", "updatestudent", "recordexerciseattempt",
                         "setreassessment", "getinitialdata", "assignaddedextra", "getaddedextras", "removeaddedextra",
                         "updaterewardstatus", "topicfeedback", "reportquestion", "reporttopic", "checkdatabase",
                         "getleaderboarddata", "getevents", "likeevent"}) {
    for (auto token : {"token-104", "token-201", ""}) {  // another child's, the parent's, and none
      EXPECT_EQ(Refusal(operation, fmt::format(R"("user_id":101,"api_token":"{}")", token)), "The token is wrong")
          << operation;
    }
  }
  EXPECT_EQ(Refusal("registerhomestudent", R"("parent_id":101,"api_token":"token-101")"), "The token is wrong");
  EXPECT_EQ(Refusal("assignparent", R"("student_id":104,"api_token":"token-201")"), "The token is wrong");
}

TEST_F(ServiceAccounts, PupilCanJoinAClass) {
  EXPECT_FALSE(JoinClass3("al7").Get("error", true));
  const Json record = SignIn("al7", "owl7");
  EXPECT_TRUE(record["family_id"].IsNull());
  EXPECT_EQ(record.Get("class_name", "") + ", " + record.Get("school_name", ""), "Class 3, Hill School");
}

TEST_F(ServiceAccounts, EmptyClassCodeIsRefused) {
  EXPECT_NE(Refusal("getdetailsfromclasscode", R"("class_code":"","product_id":1)"), "");
}

TEST_F(ServiceAccounts, TwoPupilsCannotHaveTheSameUsername) {
  EXPECT_FALSE(JoinClass3("al7").Get("error", true));
  EXPECT_TRUE(JoinClass3("Al7").Get("error", false)) << "capitals don't make a difference";
}

TEST_F(ServiceAccounts, PupilIsAYearOlderFromTheBirthdayOn) {
  JoinClass3("al7");
  Clock::SetUtc(MakeDateTime(2026, 3, 10, 15));
  EXPECT_EQ(SignIn("al7", "owl7").Get("actual_age", 0), 7) << "born on " << birthdayOfPupils;
  Clock::SetUtc(MakeDateTime(2026, 3, 11, 15));
  EXPECT_EQ(SignIn("al7", "owl7").Get("actual_age", 0), 8);
}

TEST_F(ServiceAccounts, PupilHasOnlyOneFamily) {
  const Json al = JoinClass3("al7")["data"];
  // Returns the message of a refusal, or "".
  auto linkToParent = [&](const char* email, const char* password) {
    return Refusal("assignparent", fmt::format(R"("student_id":{},"api_token":{},"parent_email":"{}",
        "parent_password":"{}","parent_user_id":null,"parent_api_token":null)",
                                               al["user_id"].Write(), al["api_token"].Write(), email, password));
  };
  Data("registerparent", NewParent("jo@example.org"));
  EXPECT_NE(linkToParent("pat@example.org", "Boats-77"), "") << "this is the other parent's password";
  EXPECT_EQ(linkToParent("pat@example.org", "Kites-42"), "");
  EXPECT_NE(linkToParent("jo@example.org", "Boats-77"), "") << "the pupil already has a family";
  constexpr int patsFamily = 11;
  EXPECT_EQ(SignIn("al7", "owl7").Get("family_id", 0), patsFamily);
}

TEST_F(ServiceAccounts, SettingsAreSavedCompletelyOrNotAtAll) {
  // Each request also has a valid change, of the first name.
  for (const std::string wrong : {R"("username":"KIM8")", R"("family_id":12)", R"("parent_email":"me@example.org")",
                                  R"("class_id_maths":7)", R"("school_id":7)", R"("password":"")"}) {
    EXPECT_NE(Refusal("updatemysettings", As(sam) + Settings(R"("first_name":"Max",)" + wrong)), "") << wrong;
  }

  Data("updatemysettings", As(sam) + Settings(R"("username":"Sam7","password":"Melon-123","class_id_english":42)"));
  EXPECT_TRUE(SignIn("sam7", "apples").IsNull());
  const Json record = SignIn("sam7", "Melon-123");
  EXPECT_EQ(record.Get("first_name", ""), "Sam");
  EXPECT_EQ(record.Get("api_token", ""), "token-101");
  EXPECT_EQ(record.Get("class_name", ""), "Class 4");
}

TEST_F(ServiceAccounts, SchoolIsFoundByAnyPartOfItsName) {
  auto find = [&](const std::string& text) {
    return Each(Data("getschools", As(sam) + R"(,"school_name":")" + text + "\"")["schools"], "id");
  };
  EXPECT_EQ(find("ILL s"), "301") << "Hill School";
  EXPECT_EQ(find("%"), "") << "this isn't a wildcard";
}

TEST_F(ServiceAccounts, PinsOfTheFamilyAndOfTheClassAreAccepted) {
  const std::string isParent = R"({"authenticated":true,"type":5})";
  const std::string isTeacher = R"({"authenticated":true,"type":3})";
  const std::string isNobody = R"({"authenticated":false,"type":0})";
  EXPECT_EQ(TryPin(As(sam), "1234"), isParent);
  EXPECT_EQ(TryPin(As(kim), "4321"), isTeacher);
  EXPECT_EQ(TryPin(As(sam), "4321"), isNobody) << "Sam isn't in Kim's class";
  EXPECT_EQ(TryPin(As(sam), "0"), isNobody) << "the app only asks if there's a PIN";
  EXPECT_EQ(TryPin(As(eve), ""), isNobody + "Pin not set");

  EXPECT_FALSE(service->SetPin("pat@example.org", "12345")) << "five digits";
  EXPECT_FALSE(service->SetPin("sam7", "9999")) << "only parents have a PIN";
  EXPECT_TRUE(service->SetPin("Pat@example.org", "0007"));
  EXPECT_EQ(TryPin(As(sam), "0007"), isParent);
}

TEST_F(ServiceAccounts, ParentWhoForgotThePasswordCanGetANewOne) {
  EXPECT_FALSE(service->SetPassword("pat@example.org", "melon-123"));  // the sign-up would refuse this password
  EXPECT_FALSE(service->SetPassword("sam7", "Melon-123")) << "Sam isn't a parent";
  EXPECT_TRUE(service->SetPassword("Pat@example.org", "Melon-123"));
  const std::string parent = R"("user_id":null,"api_token":null,"email":"pat@example.org","password":)";
  EXPECT_FALSE(Data("authenticateparent", parent + R"("Kites-42")").Get("authenticated", true));
  EXPECT_TRUE(Data("authenticateparent", parent + R"("Melon-123")").Get("authenticated", false));
}

TEST(ServiceSecrets, AHashIsSaltedAndKeepsItsCost) {
  const std::string hash = Services::HashSecret("apples", /*cost=*/3);
  EXPECT_NE(hash, Services::HashSecret("apples", /*cost=*/3));

  // Comparing takes long, so the first call only throws the work that the caller has to do before asking again.
  Services::Secrets cheaper(/*cost=*/1);
  try {
    cheaper.Matches("apples", hash);
  } catch (const Services::Secrets::NotReady& comparison) {
    comparison.work();
  }
  EXPECT_TRUE(cheaper.Matches("apples", hash));
}
