#include "StateFixture.h"
#include "state/document/DayAndSeason.h"
#include "state/progress/StreakSaverManager.h"

class StateDocument : public StateFixture {
 protected:
  ~StateDocument() {
    SceneParameters::loader = {};
    SceneParameters::sceneLoading = false;
  }
};

// int, float and bool are strict: 3 isn't a float, and 3.0 isn't an int. int64_t and std::string convert what they can,
// and int64_t rounds halves to the even number.
TEST_F(StateDocument, ReadsEachTypeStrictlyOrConvertsIt) {
  struct Case {
    const char* stored;
    int asInt;
    int64_t asInt64;
    float asFloat;
    bool asBool;
    std::string asString;
  };
  // 9, true and "-" are the defaults, which are returned if the stored value can't be read as this type.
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
  for (const auto& [stored, asInt, asInt64, asFloat, asBool, asString] : cases) {
    State::currentState = Parse(std::string("{'maths': {'x': ") + stored + "}}");
    for (const char* when : {"at first", "after saving and loading"}) {
      SCOPED_TRACE(fmt::format("{} {}", stored, when));
      EXPECT_EQ(State::GetJsonProperty("x", productSection, 9), asInt);
      EXPECT_EQ(State::GetJsonProperty<int64_t>("x", productSection, 9), asInt64);
      EXPECT_EQ(State::GetJsonProperty("x", productSection, 9.f), asFloat);
      EXPECT_EQ(State::GetJsonProperty("x", productSection, true), asBool);
      EXPECT_EQ(State::GetJsonProperty("x", productSection, "-"), asString);
      State::currentState = Json::Parse(State::currentState.Write());
    }
  }
}

TEST_F(StateDocument, ReadsLists) {
  State::currentState = Parse("{'maths': {'x': [1, '2', 3.5, 2.5, null, {}]}}");
  EXPECT_EQ(State::GetJsonPropertyList<int>("x", "maths"), (std::vector{1, 2, 4, 2, 0, 0}))
      << "halves are rounded to the even number, and anything that can't be read as a number becomes 0";
  EXPECT_EQ(State::GetJsonPropertyList<int>("x", "english", /*defaultValue=*/{5}), std::vector{5});
}

TEST_F(StateDocument, ChangingAListThatWasReadDoesntChangeTheDocument) {
  State::currentState = Parse("{'maths': {'objects': [{'a': 1}]}}");
  auto objects = State::GetJsonPropertyList<Json>("objects", "maths");
  objects[0].Set("a", 2);
  EXPECT_EQ(State::currentState["maths"]["objects"], Parse("[{'a': 1}]"));
}

TEST_F(StateDocument, StoresDecimalsExactly) {
  State::SetJsonProperty("kelvraAge", Decimal(6.2), productSection);
  EXPECT_EQ(State::currentState["maths"]["kelvraAge"], Json("6.2"));
  EXPECT_EQ(State::GetJsonProperty<Decimal>("kelvraAge", productSection), Decimal(6.2));
}

TEST_F(StateDocument, ReadsDecimalsFromTextsAndNumbers) {
  const char* defaultAge = "5";
  struct Case {
    const char *what, *stored, *read;
  };
  const Case cases[] = {{"a text with a decimal comma", "'7,25'", "7.25"},
                        {"a number", "6.2", "6.2"},
                        {"a text that isn't a number", "'old'", "0"},
                        {"neither a text nor a number", "{}", defaultAge}};
  for (const auto& [what, stored, read] : cases) {
    State::currentState["maths"].Set("kelvraAge", Parse(stored));
    EXPECT_EQ(State::GetJsonProperty("kelvraAge", productSection, Decimal(5)).ToString(), read) << what;
  }
}

TEST_F(StateDocument, OnlyRenewsTheTimestampOfAChangedSection) {
  State::currentState = Json::Object();
  State::SetJsonProperty("points", 5, "tables");
  EXPECT_EQ(State::currentState["tables"]["saveTimestampUnix"], Json(Days::Now()));
  EXPECT_EQ(State::currentState.Size(), 1) << "the other products have no section yet";

  // None of these calls changes anything, so the time stays as well.
  Clock::Skip(std::chrono::hours(1));
  std::string before = State::currentState.Write();
  State::SetJsonProperty("points", Json(), "tables");
  State::SetJsonProperty("points", std::optional<int>(), "tables");
  State::SetJsonPropertyDefault("points", 7, "tables");
  State::RemoveJsonProperty("nothing", "tables");
  State::RemoveJsonProperty("points", "english");
  EXPECT_EQ(State::currentState.Write(), before);
}

TEST_F(StateDocument, DefaultReplacesNull) {
  State::currentState = Parse("{'tables': {'empty': null}}");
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

TEST_F(StateDocument, ChangingAnObjectThatWasWrittenDoesntChangeTheDocument) {
  Json song = Parse("{'name': 'Hop'}");
  State::SetJsonProperty("song", song, productSection);
  song.Set("name", "Skip");
  EXPECT_EQ(State::GetJsonProperty("song", productSection), Parse("{'name': 'Hop'}"));
}

TEST_F(StateDocument, StoresMapsAsObjects) {
  State::SetJsonProperty("ages", std::map<int, Decimal>{{12, Decimal(6.2)}}, productSection);
  EXPECT_EQ(State::GetJsonProperty("ages", productSection), Parse("{'12': '6.2'}"));
}

TEST_F(StateDocument, RemovesTheWintersSongs) {
  const std::map<int, std::vector<std::string>> songsByCalendarDay = {{1, {"a", "never owned"}}, {2, {"c"}}};
  State::SetJsonProperty("songs", Parse("{'a': 1, 'b': 2, 'c': 3}"), productSection);
  State::RemoveValuesInJsonProperty("songs", songsByCalendarDay, productSection);
  EXPECT_EQ(State::GetJsonProperty("songs", productSection), Parse("{'b': 2}"));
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
  // The date of birth counts as midnight UTC, so where clocks are ahead of UTC, children get older a day late.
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
    for (int signIn = 0; signIn < 3; ++signIn) {  // each one converts the date and stores it again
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
  struct Case {
    const char* who;
    std::optional<Student> student;
    std::vector<std::string> kinds;
  };
  const Case cases[] = {
      // An empty name still makes a child for ParentNoChild, but not for NoChild.
      {"a child with an empty name", Student{.first_name = "", .family_id = 5}, {"NoChild", "NoSchool"}},
      {"a pupil who has a parent, but no name", Student{.family_id = 5, .class_id = 2}, {"NoChild", "ParentNoChild"}},
      {"a child with a parent", Student{.first_name = "Mia", .family_id = 5}, {"NoSchool", "ChildAndParent"}},
      {"nobody", std::nullopt, {"NoChild", "NoParent", "NoSchool", "NoChildAndNoParent"}}};
  for (const auto& [who, student, kinds] : cases) {
    User::student = student;
    EXPECT_EQ(matchingKinds(), kinds) << who;
  }
}

TEST_F(StateDocument, ReadsMistakesInOldAndNewFormats) {
  auto describeMistakes = [](const char* stored) {
    State::SetJsonProperty("conceptMistakes", Parse(stored), productSection);
    std::string text;
    for (auto& [topic, mistakes] : State::GetConceptMistakes()) {
      text += fmt::format("concept {}: count {}, question {}, {} IDs; ", topic, mistakes.mistakeCount,
                          mistakes.questionNumber, mistakes.mistakeIds.size());
    }
    return text;
  };
  // Older documents only have the counts, so practice starts at question 16, as in a concept without a record. Counts
  // are limited to 100 in either direction.
  EXPECT_EQ(describeMistakes("{'12': 4, '30': -250}"),
            "concept 12: count 4, question 16, 0 IDs; concept 30: count -100, question 16, 0 IDs; ");
  EXPECT_EQ(describeMistakes("{'12': {'mistakeCount': 150, 'mistakeIds': [9001]}}"),
            "concept 12: count 100, question 11, 1 IDs; ")
      << "without a stored question, it's 11, the default of a record";
  EXPECT_EQ(describeMistakes("[]"), "");
}

TEST_F(StateDocument, ReadsThePlacementTest) {
  EXPECT_FALSE(State::GetAssessmentData());
  EXPECT_EQ(State::GetAssessmentData(/*orNew=*/true)->confidence, 3) << "of a new test";
  AssessmentData data;
  data.startAge = Decimal(6.2);
  data.iterationScores = {Decimal(6.85)};
  State::SetJsonProperty("assessmentData", data, productSection);
  State::currentState = Json::Parse(State::currentState.Write());
  State::currentState["maths"]["assessmentData"].Remove("confidence");

  EXPECT_EQ(State::GetAssessmentData()->startAge, Decimal(6.2));
  EXPECT_EQ(State::GetAssessmentData()->iterationScores[0], Decimal(6.85));
  EXPECT_EQ(State::GetAssessmentData()->confidence, 0) << "in older documents, a missing value means 0";
}

TEST_F(StateDocument, HasOneManagerForTheWholeApp) {
  Layouts::SetSourceFolder("src");
  for (const bool isFirst : {true, false}) {
    for (const char* manager : {"state/UserManager", "state/CurrentStateManager"}) {
      const Ref<SceneObject> object = InstantiateLasting({manager});
      EXPECT_EQ(bool(object), isFirst) << manager << ": the second one must remove itself";
    }
  }
  EXPECT_TRUE(UserManager::Instance && CurrentStateManager::Instance);
  EXPECT_FALSE(UserManager::student) << "the app starts without a child";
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

TEST_F(StateDocument, KnowsTheSeasonsOfEachDay) {
  using enum Constants::Season;
  BuildSettings::Instance->enableTestDateForAccessories = false;
  struct Case {
    int month, day;
    std::vector<Constants::Season> active;
  };
  const Case cases[] = {{10, 30, {Halloween, GuyFawkes}},
                        {11, 21, {}},
                        {11, 24, {Christmas}},
                        {1, 6, {Christmas}},
                        {1, 7, {}},
                        {3, 20, {Easter}},
                        {9, 5, {Summer}}};
  auto checkSeasons = [&](std::optional<Constants::Season> hidden) {
    for (auto [month, day, active] : cases) {
      if (hidden) std::erase(active, *hidden);
      Clock::SetUtc(MakeDateTime(2026, month, day, 12));
      EXPECT_EQ(Util::GetActiveSeasons(), active) << month << "-" << day;
    }
  };
  checkSeasons(/*hidden=*/{});

  State::SetJsonProperty("easterHidden", true, productSection);  // an adult can turn a season off
  checkSeasons(/*hidden=*/Easter);
}

// --- From scene to scene

TEST_F(StateDocument, OnlyOneSceneLoadsAtATime) {
  std::vector<std::string> loaded;
  SceneParameters::loader = [&](const std::string& scene) { loaded.push_back(scene); };
  SceneParameters::LoadScene("Questions", {.conceptId = 12, .exercise = "xADay"});
  SceneParameters::LoadScene("MainMenu");
  EXPECT_EQ(loaded, std::vector<std::string>{"Questions"});
  EXPECT_EQ(SceneParameters::exercise.Name(), "xADay");
}

// Without a scene name, LoadScene only stores the parameters. That is possible even while a scene is loading.
TEST_F(StateDocument, StoringSceneParametersResetsThoseThatArentGiven) {
  SceneParameters::loader = [](const std::string&) {};
  SceneParameters::LoadScene("Questions", {.conceptId = 12, .exercise = "xADay"});
  SceneParameters::LoadScene("", {.exerciseAttempt = 2});
  EXPECT_EQ(SceneParameters::conceptId, 0);
  EXPECT_EQ(SceneParameters::exerciseAttempt, 2);
}
