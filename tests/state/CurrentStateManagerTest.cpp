#include "StateFixture.h"
#include "state/document/DayAndSeason.h"
#include "state/progress/StreakSaverManager.h"

class StateDocument : public StateFixture {};

TEST_F(StateDocument, ReadsValuesOfEachTypeOnlyFromMatchingJson) {
  struct Case {
    const char* stored;
    int whole;
    int64_t longWhole;
    float fraction;
    bool flag;
    std::string text;
  };
  // 9 and "-" are the defaults, which are returned if the stored value can't be read as this type.
  const Case cases[] = {
      {"3", 3, 3, 9, true, "3"},
      {"3.0", 9, 3, 3, true, "3"},
      {"2.5", 9, 2, 2.5f, true, "2.5"},
      {"0.66", 9, 1, 0.66f, true, "0.66"},
      {"3000000000", 9, 3000000000, 9, true, "3000000000"},
      {"'12'", 9, 12, 9, true, "12"},
      {"'twelve'", 9, 9, 9, true, "twelve"},
      {"false", 9, 0, 9, false, "False"},
      {"null", 9, 9, 9, true, "-"},
      {"{}", 9, 9, 9, true, "-"},
      {"[1]", 9, 9, 9, true, "-"},
  };
  for (const auto& [stored, whole, longWhole, fraction, flag, text] : cases) {
    SCOPED_TRACE(stored);
    State::currentState = Parse(std::string("{'maths': {'x': ") + stored + "}}");
    for (int timesSaved = 0; timesSaved < 2; ++timesSaved) {
      EXPECT_EQ(State::GetJsonProperty("x", "versioned", 9), whole);
      EXPECT_EQ(State::GetJsonProperty<int64_t>("x", "versioned", 9), longWhole);
      EXPECT_EQ(State::GetJsonProperty("x", "versioned", 9.f), fraction);
      EXPECT_EQ(State::GetJsonProperty("x", "versioned", true), flag);
      EXPECT_EQ(State::GetJsonProperty("x", "versioned", "-"), text);
      State::currentState = Json::Parse(State::currentState.Write());
    }
  }
}

TEST_F(StateDocument, ReadsLists) {
  State::currentState = Parse("{'maths': {'x': [1, '2', 3.5, 2.5, null, {}], 'objects': [{'a': 1}]}}");
  EXPECT_EQ(State::GetJsonPropertyList<int>("x", "maths"), (std::vector{1, 2, 4, 2, 0, 0}));
  EXPECT_EQ(State::GetJsonPropertyList<int>("objects", "english", {5}), std::vector{5});

  auto objects = State::GetJsonPropertyList<Json>("objects", "maths");
  objects[0].Set("a", 2);
  EXPECT_EQ(State::currentState["maths"]["objects"], Parse("[{'a': 1}]"));
}

TEST_F(StateDocument, StoresDecimalsExactly) {
  State::SetJsonProperty("kelvraAge", Decimal(6.2), "versioned");
  EXPECT_EQ(State::currentState["maths"]["kelvraAge"], Json("6.2"));
  EXPECT_EQ(State::GetJsonProperty<Decimal>("kelvraAge", "versioned"), Decimal(6.2));
  for (auto [stored, read] : {std::pair("'7,25'", "7.25"), {"6.2", "6.2"}, {"'old'", "0"}, {"{}", "5"}}) {
    State::currentState["maths"].Set("kelvraAge", Parse(stored));
    EXPECT_EQ(State::GetJsonProperty("kelvraAge", "versioned", Decimal(5)).ToString(), read) << stored;
  }
}

TEST_F(StateDocument, UpdatesTheTimestampWithEachChange) {
  State::currentState = Json::Object();
  State::SetJsonProperty("points", 5, "tables");
  EXPECT_EQ(State::currentState["tables"]["saveTimestampUnix"], Json(Days::Now()));
  EXPECT_EQ(State::currentState.Size(), 1);

  Clock::Skip(std::chrono::hours(1));
  std::string before = State::currentState.Write();
  State::SetJsonProperty("points", Json(), "tables");
  State::SetJsonProperty("points", std::optional<int>(), "tables");
  State::SetJsonPropertyDefault("points", 7, "tables");
  State::RemoveJsonProperty("nothing", "tables");
  State::RemoveJsonProperty("points", "english");
  EXPECT_EQ(State::currentState.Write(), before);

  State::currentState["tables"].Set("empty", Json());
  State::SetJsonPropertyDefault("empty", 7, "tables");
  EXPECT_EQ(Number("empty", "tables"), 7);
}

TEST_F(StateDocument, PurchaseAfterTheClockWasSetBackIsNewerThanTheServersCopy) {
  State::currentState = State::GenerateNewCurrentState();
  State::SetJsonProperty("points", 100, "maths");
  const Json server = State::currentState.Copy();
  Clock::Skip(-std::chrono::hours(24));
  State::SetJsonProperty("points", 60, "maths");
  Merge(State::currentState, server);
  EXPECT_EQ(State::currentState["maths"]["points"], Json(60));
}

TEST_F(StateDocument, WritesCopiesOfMaps) {
  Json song = Parse("{'name': 'Hop'}");
  State::SetJsonProperty("song", song, "versioned");
  song.Set("name", "Skip");
  EXPECT_EQ(State::GetJsonProperty("song", "versioned"), Parse("{'name': 'Hop'}"));

  State::SetJsonProperty("ages", std::map<int, Decimal>{{12, Decimal(6.2)}}, "versioned");
  EXPECT_EQ(State::GetJsonProperty("ages", "versioned"), Parse("{'12': '6.2'}"));

  State::SetJsonProperty("songs", Parse("{'a': 1, 'b': 2, 'c': 3}"), "versioned");
  State::RemoveValuesInJsonProperty("songs", {{1, {"a", "x"}}, {2, {"c"}}}, "versioned");
  EXPECT_EQ(State::GetJsonProperty("songs", "versioned"), Parse("{'b': 2}"));
}

TEST_F(StateDocument, FindsTheSectionAndRegionOfTheProduct) {
  StoredSettings::SetText("region", "eu-US");  // only matters in maths
  constexpr int noProduct = 0;
  struct Case {
    int product;
    const char* section;
    Constants::Region region;
  };
  const Case cases[] = {{noProduct, "maths", Constants::Region::UK},
                        {Constants::MATHS, "maths", Constants::Region::US},
                        {Constants::ENGLISH, "english", Constants::Region::UK},
                        {Constants::TABLES, "tables", Constants::Region::UK},
                        {Constants::SPELL, "spell", Constants::Region::UK}};
  for (const auto& [product, section, region] : cases) {
    SetProduct(product);
    EXPECT_EQ(State::GetProduct(), section);
    EXPECT_EQ(State::UserRegion(), region);
  }
}

TEST_F(StateDocument, IsIgnoredWhileNobodyIsSignedIn) {
  State::NullCurrentState();
  UserManager::NullParentAndStudent(true);
  State::AddStars(5);
  Record("xADay", Answers({0}));
  WorkRecordManager::FinaliseWorkRecordExercises();
  EXPECT_EQ(State::GetActualAge(), 0);
  EXPECT_FALSE(State::IsHealthyUsageExceeded());
  EXPECT_TRUE(State::currentState.IsNull());
}

// --- Signing in

TEST_F(StateDocument, StartsWithTheAccountDetailsOfANewChild) {
  Parent parent{.id = 3, .first_name = "Ana"};
  Student child{.id = 8,
                .username = "leo",
                .first_name = "",
                .api_token = "secret",
                .json = "null",
                .country_code = "wal",
                .class_id = 4,
                .date_of_birth = "2018-05-02"};
  Finish(UserManager::InitialiseParentAndStudent(parent, child));
  EXPECT_EQ(State::currentState["universal"]["parentUserIds"],
            Parse("[{'FIRSTNAME': 'Ana', 'LASTNAME': null, 'USERID': 3}]"));
  EXPECT_EQ(Number("classid"), 4);
  EXPECT_EQ(UserManager::student->date_of_birth, "2018-05-02");
  EXPECT_EQ(UserManager::student->actual_age, 7);
  EXPECT_EQ(UserManager::student->country_code, "wal");
  EXPECT_EQ(Json::Parse(UserManager::student->json)["universal"]["user"], Json("leo"));
}

TEST_F(StateDocument, StartsAgainIfTheStoredOneIsDamaged) {
  std::string log;
  auto before = Log::SetSink([&](Log::Level, const std::string& line) { log += line; });
  SignIn({.id = 7, .username = "mia", .json = R"({"universal": {"name": "Mia")"});
  Log::SetSink(before);
  EXPECT_EQ(Number("userid", "universal"), 7);
  EXPECT_THAT(log, testing::HasSubstr("can't be read"));
  EXPECT_THAT(log, testing::Not(testing::HasSubstr("Mia")));
}

TEST_F(StateDocument, LogsNothingPersonal) {
  std::string log;
  auto before = Log::SetSink([&](Log::Level, const std::string& line) { log += line + "\n"; });
  BuildSettings::Instance->logCurrentState = true;
  Json document = Parse(
      "{'universal': {'name': 'Mia', 'token': 'secret', 'user': 'mia77', 'password': 'cat'},"
      "'maths': {'className': 'Owls', 'points': 5}}");
  SignIn({.id = 7, .username = "mia77", .json = document.Write()});
  Log::SetSink(before);
  EXPECT_THAT(log, testing::HasSubstr("\"points\":5"));
  for (auto secret : {"Mia", "secret", "mia77", "cat", "Owls"}) {
    EXPECT_THAT(log, testing::Not(testing::HasSubstr(secret)));
  }
}

TEST_F(StateDocument, KeepsTheBirthDateInEveryTimeZone) {
  struct Case {
    int hoursAheadOfUtc;
    DateTime now;
    int age;
  };
  const DateTime birthday = MakeDateTime(2025, 3, 10, 14);
  const Case cases[] = {{1, birthday, 9},
                        {1, birthday + std::chrono::days(1), 10},
                        {0, birthday, 10},
                        {-8, birthday, 10},
                        {-8, birthday - std::chrono::days(1), 9}};
  for (const auto& [hoursAheadOfUtc, now, age] : cases) {
    SCOPED_TRACE(hoursAheadOfUtc);
    Clock::SetUtc(now);
    Clock::SetTimeZone(std::chrono::hours(hoursAheadOfUtc));
    Student child{.id = 7, .username = "mia", .date_of_birth = "2015-03-10"};
    for (int signIn = 0; signIn < 3; ++signIn) {
      SignIn(child);
      child = *UserManager::student;
    }
    EXPECT_EQ(child.date_of_birth, "2015-03-10");
    EXPECT_EQ(child.actual_age, age);
  }
}

TEST_F(StateDocument, DistinguishesKindsOfAccounts) {
  using User = UserManager;
  // Returns the names of the questions that are answered with yes.
  auto matchingKinds = [] {
    const std::pair<const char*, bool> kinds[] = {{"NoChild", User::NoChild()},
                                                  {"NoParent", User::NoParent()},
                                                  {"NoSchool", User::NoSchool()},
                                                  {"NoChildAndNoParent", User::NoChildAndNoParent()},
                                                  {"ChildNoParent", User::ChildNoParent()},
                                                  {"ChildAndParent", User::ChildAndParent()},
                                                  {"ParentNoChild", User::ParentNoChild()}};
    std::vector<std::string> names;
    for (const auto& [name, matches] : kinds)
      if (matches) names.push_back(name);
    return names;
  };
  using testing::ElementsAre;
  User::student = Student{.first_name = "", .family_id = 5};
  EXPECT_THAT(matchingKinds(), ElementsAre("NoChild", "NoSchool"));
  User::student = Student{.family_id = 5, .class_id = 2};
  EXPECT_THAT(matchingKinds(), ElementsAre("NoChild", "ParentNoChild"));
  User::student = Student{.first_name = "Mia", .family_id = 5};
  EXPECT_THAT(matchingKinds(), ElementsAre("NoSchool", "ChildAndParent"));
  User::student.reset();
  EXPECT_THAT(matchingKinds(), ElementsAre("NoChild", "NoParent", "NoSchool", "NoChildAndNoParent"));
}

TEST_F(StateDocument, ReadsMistakesInOldAndNewFormats) {
  auto describeMistakes = [](const char* stored) {
    State::SetJsonProperty("conceptMistakes", Parse(stored), "versioned");
    std::string text;
    for (auto& [topic, mistakes] : State::GetConceptMistakes()) {
      text += fmt::format("concept {}: count {}, question {}, {} IDs; ", topic, mistakes.mistakeCount,
                          mistakes.questionNumber, mistakes.mistakeIds.size());
    }
    return text;
  };
  EXPECT_EQ(describeMistakes("{'12': 4, '30': -250}"),
            "concept 12: count 4, question 16, 0 IDs; concept 30: count -100, question 16, 0 IDs; ");
  EXPECT_EQ(describeMistakes("{'12': {'mistakeCount': 150, 'mistakeIds': [9001]}}"),
            "concept 12: count 100, question 11, 1 IDs; ");
  EXPECT_EQ(describeMistakes("[]"), "");
}

TEST_F(StateDocument, ReadsThePlacementTest) {
  EXPECT_FALSE(State::GetAssessmentData());
  EXPECT_EQ(State::GetAssessmentData(/*defaultValue=*/true)->confidence, 3);
  AssessmentData data;
  data.startAge = Decimal(6.2);
  data.iterationScores = {Decimal(6.85)};
  State::SetJsonProperty("assessmentData", data, "versioned");
  State::currentState = Json::Parse(State::currentState.Write());
  State::currentState["maths"]["assessmentData"].Remove("confidence");

  EXPECT_EQ(State::GetAssessmentData()->startAge, Decimal(6.2));
  EXPECT_EQ(State::GetAssessmentData()->iterationScores[0], Decimal(6.85));
  EXPECT_EQ(State::GetAssessmentData()->confidence, 0);
}

TEST_F(StateDocument, HasOneManagerForTheWholeApp) {
  Layouts::SetSourceFolder("src");
  for (int i = 0; i < 2; ++i) {
    InstantiateLasting({"state/UserManager"});
    InstantiateLasting({"state/CurrentStateManager"});
  }
  EXPECT_TRUE(UserManager::Instance && CurrentStateManager::Instance);
  EXPECT_FALSE(UserManager::student);
  Layouts::ClearCache();
}

TEST_F(StateDocument, CarriesNothingOverToTheNextChild) {
  FeatureFlags::SetStreakSaverEnabled(true);
  StreakSaverManager::SetStreakSaverEarned(true);
  StreakSaverManager::SetStreakReset(true);
  const std::string first = State::currentState.Write();
  State::NullCurrentState();
  SignIn({.id = 8, .username = "ben"});
  EXPECT_FALSE(StreakSaverManager::StreakSaverEarned());
  EXPECT_FALSE(StreakSaverManager::StreakReset());
  SignIn({.id = 7, .username = "mia", .json = first});
  EXPECT_TRUE(StreakSaverManager::StreakSaverEarned()) << "the streak saver hasn't been handed out yet";
}

TEST_F(StateDocument, StoresTheNamesOfTheParents) {
  Json document = Parse("{'universal': {'parentUserIds': [{'USERID': 2}, {'USERID': 3}]}}");
  Student child{.id = 7, .username = "mia", .json = document.Write()};
  Finish(UserManager::InitialiseParentAndStudent(Parent{.id = 3, .first_name = "Ana", .last_name = "Ray"}, child));
  EXPECT_EQ(State::GetJsonProperty("parentUserIds", "universal"),
            Parse("[{'USERID': 2}, {'USERID': 3, 'FIRSTNAME': 'Ana', 'LASTNAME': 'Ray'}]"));
}

TEST_F(StateDocument, CanTurnSeasonsOff) {
  using enum Constants::Season;
  BuildSettings::Instance->enableTestDateForAccessories = false;
  State::SetJsonProperty("easterHidden", true, "versioned");
  struct Case {
    int month, day;
    std::vector<Constants::Season> active;
  };
  const Case cases[] = {{10, 30, {Halloween, GuyFawkes}},
                        {11, 21, {}},
                        {11, 24, {Christmas}},
                        {1, 6, {Christmas}},
                        {1, 7, {}},
                        {3, 20, {}},  // Easter, which an adult has turned off
                        {9, 5, {Summer}}};
  for (const auto& [month, day, active] : cases) {
    Clock::SetUtc(MakeDateTime(2026, month, day, 12));
    EXPECT_EQ(Util::GetActiveSeasons(), active) << month << "-" << day;
  }
}

// --- From scene to scene

TEST_F(StateDocument, OnlyOneSceneLoadsAtATime) {
  std::vector<std::string> loaded;
  SceneParameters::loader = [&](const std::string& scene) { loaded.push_back(scene); };
  SceneParameters::LoadScene("Questions", {.conceptId = 12, .exercise = "xADay"});
  SceneParameters::LoadScene("MainMenu");
  EXPECT_EQ(loaded, std::vector<std::string>{"Questions"});
  EXPECT_EQ(SceneParameters::exercise.Name(), "xADay");

  SceneParameters::LoadScene("", {.exerciseAttempt = 2});
  EXPECT_EQ(SceneParameters::conceptId, 0) << "what isn't given is reset";
  EXPECT_EQ(SceneParameters::exerciseAttempt, 2);
  SceneParameters::loader = {};
  SceneParameters::sceneLoading = false;
}
