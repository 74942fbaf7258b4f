#include "../engine/values/CollectedLog.h"
#include "DataFixture.h"
#include "core/Deployment.h"
#include "data/EncryptionManager.h"
#include "data/StudentDAO.h"
#include "network/operations/BackendRecords.h"
#include "state/Family.h"

namespace {

class ChildrenOnDevice : public DataFixture {
 protected:
  ChildrenOnDevice() { StartApp(); }

  Student Child(int id, const std::string& username, const std::string& json = R"({"universal":{}})") {
    return {.id = id,
            .username = username,
            .password = "digest",
            .first_name = "Ann",
            .api_token = "token" + username,
            .family_id = 7,
            .json = json};
  }
  bool Save(Student student, bool updateJsonProperties = false) {
    Students().InsertOrUpdateStudent(student, updateJsonProperties);
    return Students().progressSavedOnDevice;
  }
  void SignIn(const Student& student) {
    UserManager::student = student;
    CurrentStateManager::currentState = Json::Parse(student.json);
  }
  // Saves as the app does after each exercise.
  bool SaveSignedIn() {
    UserManager::SaveStudentOnDevice();
    return Students().progressSavedOnDevice;
  }
  Json Stored(int id) { return Students().GetCurrentStateFromDatabaseForStudentWithId(id); }
  static int64_t StartOfToday() { return ToUnixSeconds(Clock::Local()) / secondsPerDay * secondsPerDay; }
  // Returns a list of work in which the child has earned a star every day.
  static Json DaysWithOneStar(int firstDaysAgo, int lastDaysAgo) {
    Json days = Json::List();
    for (int daysAgo = firstDaysAgo; daysAgo >= lastDaysAgo; daysAgo--) {
      days.Add(Json::Object({{"unixTimestamp", StartOfToday() - daysAgo * secondsPerDay}, {"points", 1}}));
    }
    return days;
  }
  std::vector<int> Family() {
    std::vector<int> ids;
    for (const Student& student : Students().GetAllStudentsInFamily(7)) ids.push_back(student.id);
    return ids;
  }

 private:
  static constexpr int64_t secondsPerDay = 86400;
};

}  // namespace

TEST_F(ChildrenOnDevice, AreEncryptedInTheFileAndDecryptedWhenRead) {
  Student ann = Child(5, "AnnLee", R"({"universal":{"name":"Annabel"},"maths":{"className":"Barn Owls"}})");
  ann.last_name = "Leeward";
  ann.country_code = "eng";
  ASSERT_TRUE(Save(ann));

  auto stored = Students().GetStudentFromUsername("annlee ");
  ASSERT_TRUE(stored);
  EXPECT_EQ(stored->username, "AnnLee");
  EXPECT_EQ(stored->last_name, "Leeward");
  EXPECT_EQ(stored->api_token, "tokenAnnLee");
  EXPECT_EQ(stored->country_code, "") << "this one isn't stored at all";
  EXPECT_EQ(Stored(5)["universal"].Get("name", ""), "Annabel");

  std::string file = Files::Read(data / "studentRecords.db").value();
  for (const char* secret : {"AnnLee", "Leeward", "tokenAnnLee", "Annabel", "Barn Owls"}) {
    EXPECT_FALSE(file.contains(secret)) << secret;
  }
}

TEST_F(ChildrenOnDevice, HaveTheTimeOfTheirLastSave) {
  Clock::SetUtc(*ParseDateTime("2026-03-10 16:30:00"));
  Save(Child(5, "annlee"));
  EXPECT_EQ(Students().GetStudentFromId(5)->updated_at, "2026-03-10 16:30:00");
}

TEST_F(ChildrenOnDevice, AreFoundByNameInAnyCase) {
  Save(Child(2, "Guest"));
  Save(Child(3, "guest"));
  EXPECT_EQ(Students().GetStudentFromUsername("GUEST")->id, 2)
      << "both were saved at the same time, so the first counts";
  EXPECT_TRUE(Students().DoesStudentExistWithUsername("guest"));
  EXPECT_FALSE(Students().DoesStudentExistWithUsername("GUEST")) << "this function only accepts the exact name";
}

TEST_F(ChildrenOnDevice, AreNotFoundIfTheirNameCannotBeDecrypted) {
  Save(Child(1, "annlee"));
  Students().database->Execute("UPDATE Student SET username = 'of another key' WHERE id = 1");
  EXPECT_FALSE(Students().GetStudentFromUsername("annlee"));
  EXPECT_FALSE(Students().GetStudentFromUsername("")) << "not even by an empty name, which is what decrypting gives";
}

TEST_F(ChildrenOnDevice, AreFoundByFamily) {
  for (int id : {1, 2, 3}) Save(Child(id, "child" + std::to_string(id)));
  Students().DeleteStudentFromId(2);
  EXPECT_EQ(Family(), (std::vector{1, 3}));
  EXPECT_EQ(Students().GetCountOfStudentsInFamily(7), 2);
  EXPECT_TRUE(Students().IsStudentInFamily(3, 7));
  EXPECT_FALSE(Students().IsStudentInFamily(3, std::nullopt));
}

TEST_F(ChildrenOnDevice, LatestOfSeveralAccountsWithTheSameNameIsFound) {
  for (int id : {5, 9, 3}) {  // a teacher has twice deleted and recreated this account
    Save(Child(id, "annlee"));
    EXPECT_EQ(Students().GetStudentFromUsername("annlee")->id, id);
    Clock::Skip(std::chrono::hours(1));
  }
}

TEST_F(ChildrenOnDevice, GuestDoesntNeedAName) {
  ASSERT_TRUE(Save({.id = 0, .username = "Guest", .api_token = " ", .json = R"({"maths":{}})"}));
  auto guest = Students().GetStudentFromUsername("Guest");
  ASSERT_TRUE(guest);
  EXPECT_EQ(guest->first_name, std::nullopt);
  EXPECT_EQ(guest->api_token, " ");
}

// This happens when the data is moved to another computer, or the key file is deleted.
TEST_F(ChildrenOnDevice, GuestKeepsTheirWorkIfTheKeyPairIsLost) {
  SignIn({.id = 0, .username = "Guest", .api_token = " ", .json = R"({"maths":{"points":25},"universal":{}})"});
  CurrentStateManager::SetJsonProperty(StateKeys::dateOfBirth, ToUnixSeconds(*ParseDateTime("2016-02-15")));
  StoredSettings::SetText("ChildDateOfBirth", "2016-02-15");
  ASSERT_TRUE(SaveSignedIn());
  Save(Child(5, "annlee"));

  const Deployment deploymentBefore = Deployment::Get();
  Deployment::Get().encryptionKey = std::string(32, 'a');
  for (const char* start : {"the first with the new pair", "the next"}) {
    CloseApp();
    StartApp();
    UserManager::student = Students().GetGuest();
    ASSERT_TRUE(UserManager::student) << start;
    Now(CurrentStateManager::InitializeCurrentState());

    EXPECT_FALSE(UserManager::HasAccount()) << start;
    EXPECT_EQ(CurrentStateManager::GetJsonProperty(StateKeys::points), 25) << start;
    EXPECT_EQ(CurrentStateManager::GetActualAge(), 10) << start;

    // The first start has encrypted the date again, in the saved document. The next one must find it there.
    EXPECT_TRUE(SaveSignedIn());
    StoredSettings::Delete("ChildDateOfBirth");
  }
  EXPECT_FALSE(Students().GetStudentFromUsername("annlee")) << "children with an account have to sign in again";
  Deployment::Get() = deploymentBefore;
}

TEST_F(ChildrenOnDevice, SavingDoesntUndoChangesByTheSignedInChild) {
  SignIn(Child(5, "annlee", R"({"maths":{"totalStarsEarned":50,"points":90,"pet":"cat"},"universal":{}})"));
  ASSERT_TRUE(SaveSignedIn());

  // The child buys something and a member is removed, while the clock goes back.
  Clock::SetUtc(*ParseDateTime("2026-03-09 08:00:00"));
  Json live = CurrentStateManager::currentState;
  live["maths"].Set("points", 10);
  live["maths"].Remove("pet");
  ASSERT_TRUE(SaveSignedIn());
  EXPECT_EQ(Stored(5)["maths"].Get("points", 0), 10);
  EXPECT_FALSE(Stored(5)["maths"].Has("pet"));
}

TEST_F(ChildrenOnDevice, LiveDocumentIsStillTheSameObjectAfterASave) {
  SignIn(Child(5, "annlee", R"({"maths":{"points":90},"universal":{}})"));
  const Json live = CurrentStateManager::currentState;
  ASSERT_TRUE(SaveSignedIn());
  live["maths"].Set("points", 3);
  EXPECT_EQ(CurrentStateManager::currentState["maths"].Get("points", 0), 3);
}

TEST_F(ChildrenOnDevice, RecordWithoutADocumentSavesTheLiveOne) {
  SignIn(Child(5, "annlee", R"({"maths":{"points":90},"universal":{}})"));
  ASSERT_TRUE(SaveSignedIn());
  CurrentStateManager::currentState["maths"].Set("points", 3);

  UserManager::student->json.clear();  // as in some records from the backend
  Students().InsertOrUpdateStudent(*UserManager::student, /*updateJsonProperties=*/false);
  EXPECT_EQ(Stored(5)["maths"].Get("points", 0), 3);
}

// A child who signs in is saved before anything else knows about them.
TEST_F(ChildrenOnDevice, SavedDocumentBecomesTheLiveOneIfNobodyIsSignedIn) {
  Save(Child(6, "bea", R"({"maths":{"points":1},"universal":{}})"));
  EXPECT_EQ(CurrentStateManager::currentState["maths"].Get("points", 0), 1);
}

TEST_F(ChildrenOnDevice, OtherChildrenAreMergedWithoutAffectingTheSignedInChild) {
  Save(Child(6, "bea", R"({"maths":{"totalStarsEarned":50,"points":1},"universal":{}})"));
  SignIn(Child(5, "annlee", R"({"maths":{"points":90}})"));
  Student bea = Child(6, "bea", R"({"maths":{"totalStarsEarned":20,"points":2},"english":{"points":4}})");
  Students().InsertOrUpdateStudent(bea, true);
  EXPECT_EQ(CurrentStateManager::currentState["maths"].Get("points", 0), 90);
  EXPECT_EQ(Stored(6)["maths"].Get("points", 0), 1) << "more stars win";
  EXPECT_EQ(Stored(6)["english"].Get("points", 0), 4);
  EXPECT_EQ(Stored(6)["universal"].Get("user", ""), "bea");
  EXPECT_EQ(Json::Parse(bea.json), Stored(6)) << "the record gets the merged document, too";
}

TEST_F(ChildrenOnDevice, PasswordAndTokenAreKeptIfANewRecordLacksThem) {
  Save(Child(5, "annlee"));
  Student fromLink = Child(5, "annlee");
  fromLink.password = "";
  fromLink.api_token = "";
  ASSERT_TRUE(Save(fromLink));
  EXPECT_EQ(Students().GetStudentFromId(5)->password, "digest");
  EXPECT_EQ(Students().GetStudentFromId(5)->api_token, "tokenannlee");
}

TEST_F(ChildrenOnDevice, NewChildIsOnlySavedWithATokenAndAName) {
  Student withoutToken = Child(6, "bea");
  withoutToken.api_token = "";
  EXPECT_FALSE(Save(withoutToken));
  const Student withoutName = Child(7, "");
  EXPECT_FALSE(Save(withoutName));
}

TEST_F(ChildrenOnDevice, DocumentsStaySmall) {
  constexpr int maxDays = 28, maxAnswers = 500, maxDevices = 5;
  constexpr int tomorrow = -1;  // the clock was once a day ahead
  constexpr int answerCount = 620;
  Json answered = Json::List();
  for (int question = 0; question < answerCount; question++) answered.Add(question);
  const Json work =
      Json::Object({{"workDuringWeek", DaysWithOneStar(40, tomorrow)}, {"questionAnsweredArray", answered}});
  const Json document = Json::Object({{"maths", work}, {"universal", Json::Object()}});

  // The child has used six devices, the first one twice.
  Student ann = Child(5, "annlee", document.Write());
  for (std::string model : {"a", "a", "b", "c", "d", "e", "f"}) {
    Platform::ThisDevice().model = model;
    Students().InsertOrUpdateStudent(ann, false);
  }

  const Json maths = Stored(5)["maths"];
  EXPECT_EQ(maths["workDuringWeek"].Size(), maxDays);
  EXPECT_EQ(maths["workDuringWeek"][1].Get("unixTimestamp", int64_t{0}), StartOfToday())
      << "the latest days are kept, from tomorrow back";
  EXPECT_EQ(maths["questionAnsweredArray"].Size(), maxAnswers);
  EXPECT_EQ(maths["questionAnsweredArray"][0].As(0), answerCount - maxAnswers) << "the latest answers are kept";
  EXPECT_EQ(maths["deviceDetails"].Size(), maxDevices);
  EXPECT_EQ(maths["deviceDetails"][0].Get("model", ""), "b") << "the latest devices are kept";
}

TEST_F(ChildrenOnDevice, SavingAddsTheWeeksStarsAndTheAppAndRemovesThePassword) {
  constexpr int tomorrow = -1;  // the clock was once a day ahead
  const Json maths = Json::Object({{"workDuringWeek", DaysWithOneStar(40, tomorrow)}});
  const Json universal = Json::Object({{"password", "secret"}});
  Save(Child(5, "annlee", Json::Object({{"maths", maths}, {"universal", universal}}).Write()));
  EXPECT_EQ(Stored(5)["maths"].Get("starsThisWeek", 0), 7) << "one for each day of the week";
  EXPECT_EQ(Stored(5)["maths"].Get("appVersion", ""), "Maths");
  EXPECT_FALSE(Stored(5)["universal"].Has("password"));
}

TEST_F(ChildrenOnDevice, FamilyIsOnlyReplacedByACompleteList) {
  for (int id : {1, 2, 3}) Save(Child(id, "child" + std::to_string(id)));
  const Parent parent{.id = 50, .email = "joy@example.org", .family_id = 7, .api_token = "p"};
  std::vector<Student> listed{Child(2, "child2"), Child(4, "child4")};

  const std::span onlyTheLast(&listed[1], 1);
  Students().InsertParentWithStudents(parent, onlyTheLast, /*wholeFamily=*/false);
  EXPECT_EQ(Family(), (std::vector{1, 2, 3, 4}));
  EXPECT_EQ(Students().GetParentFromFamilyId(7)->email, "joy@example.org");

  Students().InsertParentWithStudents(std::nullopt, listed);
  EXPECT_EQ(Family(), (std::vector{1, 2, 3, 4})) << "only a list with the parent can be the whole family";

  Students().InsertParentWithStudents(parent, listed);
  EXPECT_EQ(Family(), (std::vector{2, 4}));
}

TEST_F(ChildrenOnDevice, CanAllBeRemovedWithTheirParents) {
  std::vector<Student> children{Child(2, "child2")};
  Students().InsertParentWithStudents(Parent{.id = 50, .family_id = 7, .api_token = "p"}, children);
  ASSERT_TRUE(Students().GetParentFromId(50));
  Students().TruncateStudentsAndParents(/*removeCountries=*/false);
  EXPECT_TRUE(Family().empty());
  EXPECT_FALSE(Students().GetParentFromId(50));
}

TEST_F(ChildrenOnDevice, AFullDiskKeepsTheLastSave) {
  Save(Child(5, "annlee", R"({"maths":{"points":1}})"));
  Database& database = *Students().database;
  const int pages = *database.QueryFirst<int>("PRAGMA page_count");
  database.QueryFirst<int>("PRAGMA max_page_count = " + std::to_string(pages));  // the file can't grow

  SignIn(Child(5, "annlee", R"({"maths":{"points":2,"x":")" + std::string(100'000, 'y') + "\"}}"));
  CollectedLog log;
  EXPECT_FALSE(SaveSignedIn()) << "the failure must be reported, so that the app can show it";
  EXPECT_EQ(log.errors.size(), 1u);
  EXPECT_EQ(Stored(5)["maths"].Get("points", 0), 1);

  database.QueryFirst<int>("PRAGMA max_page_count = 100000");
  EXPECT_TRUE(SaveSignedIn());
  EXPECT_EQ(Stored(5)["maths"].Get("points", 0), 2);
}

TEST_F(ChildrenOnDevice, DamagedDocumentDoesntLockAChildOut) {
  Save(Child(5, "annlee"));
  Students().database->Execute("UPDATE Student SET json = '{broken'");
  ASSERT_TRUE(Students().GetStudentFromUsername("annlee"));
  EXPECT_TRUE(Stored(5).IsNull());
  EXPECT_TRUE(Save(Child(5, "annlee", R"({"maths":{"points":4}})")));
  EXPECT_EQ(Stored(5)["maths"].Get("points", 0), 4);
}

TEST_F(ChildrenOnDevice, EveryResultIsEmptyWithoutADatabase) {
  Students().database = nullptr;
  EXPECT_FALSE(Students().GetAllStudents());
  EXPECT_EQ(Students().GetStudentsCount(), 0);
  EXPECT_TRUE(Family().empty());
  EXPECT_FALSE(Students().GetParentFromId(1));
  EXPECT_FALSE(Save(Child(5, "annlee")));
  Students().TruncateStudentsAndParents(true);
}

TEST_F(ChildrenOnDevice, UnreadableDocumentFromTheBackendIsIgnored) {
  Save(Child(5, "annlee", R"({"maths":{"points":25}})"));
  CollectedLog log;
  for (const char* json : {R"({"maths":{"poi)", "abc", "[]", "0", "true"}) {
    const Student fromBackend = Child(5, "annlee", json);
    Student mended = fromBackend;
    Students().InsertOrUpdateStudent(mended, true);  // replaces the record's document with the one on the device
    for (const Student& student : {mended, fromBackend}) {
      CurrentStateManager::currentState = {};
      Now(UserManager::InitialiseParentAndStudent({}, student));
      EXPECT_EQ(CurrentStateManager::GetJsonProperty("points", "maths", 0), 25) << json;
    }
    EXPECT_EQ(Stored(5)["maths"].Get("points", 0), 25) << json;
    UserManager::student.reset();
  }
}

TEST_F(ChildrenOnDevice, OnlyTheCompleteListFromAParentsSignInDeletesChildren) {
  Save(Child(1, "child1", R"({"maths":{"totalStarsEarned":25,"points":25}})"));
  const Parent parent{.id = 50, .family_id = 7, .api_token = "p"};
  for (const char* list : {"{}", R"({"students":null})", R"({"students":[null]})", R"({"students":[{}]})"}) {
    auto reply = FromJson<AuthenticateParentResponse>(Json::Object({{"data", Json::Parse(list)}}));
    EXPECT_EQ(Family::Store(parent, reply.data->students).size(), 1u) << list;
  }
  const std::vector<Student> completeList;  // the parent has no children any more
  Family::Store(parent, completeList);
  EXPECT_TRUE(Family().empty());
}

TEST_F(ChildrenOnDevice, FamilysTilesIncludeWorkThatTheBackendDoesntHaveYet) {
  Save(Child(1, "child1", R"({"maths":{"totalStarsEarned":25,"points":25}})"));
  const Parent parent{.id = 50, .family_id = 7, .api_token = "p"};
  const Student fromBackend = Child(1, "child1", R"({"maths":{"totalStarsEarned":3,"points":3}})");
  const std::vector<Student> tiles = Family::Store(parent, {{fromBackend}});
  EXPECT_EQ(Json::Parse(tiles.at(0).json)["maths"].Get("points", 0), 25);
}
