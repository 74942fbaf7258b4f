#include "DataFixture.h"
#include "data/QuestionDAO.h"

namespace {

// England has concepts 1 to 12, for ages 5.0, 5.1 … up to 6.1. Canada has three: 21 for age 5.0, 22 for age 9.0, and 23
// without an age. Concept 30 is a custom one, which no country has.
class ContentDatabase : public DataFixture {
 protected:
  static constexpr int england = 1, canada = 5, countryWithoutConcepts = 8;
  static constexpr int unknownConcept = 99, allQuestions = -1;

  ContentDatabase() {
    StartApp();
    for (int id = 1; id <= 12; id++) AddConcept(id, Decimal(5) + Decimal(id - 1) / 10, england);
    AddConcept(21, Decimal(5), canada);
    AddConcept(22, Decimal(9), canada);
    AddConcept(23, std::nullopt, canada);
    AddConcept(30, std::nullopt, std::nullopt, Constants::Custom);
    EXPECT_TRUE(Questions().InsertOrUpdateQuestionsAndConcepts(questions, concepts, links));
    EXPECT_TRUE(Questions().InsertCountries({{.id = 1, .country_code = "eng", .country = "England"},
                                             {.id = 2, .country_code = "aus", .country = "Australia"},
                                             {.id = 3, .country_code = "br", .country = "Brazil"},
                                             {.id = 5, .country_code = "CAN", .country = "Canada"}}));
  }

  void ChildFrom(const std::string& code) {
    CurrentStateManager::currentState = Json::Object({{"universal", Json::Object({{"countryCode", code}})}});
  }
  template <class Rows>
  static std::vector<int64_t> Ids(const Rows& rows) {
    std::vector<int64_t> ids;
    for (auto& row : rows) ids.push_back(row.id);
    return ids;
  }
  // Counts the rows of a table: Count("Question WHERE concept_id = 7")
  int Count(const std::string& what) {
    return Questions().database->QueryFirst<int>("SELECT COUNT(*) FROM " + what).value();
  }

 private:
  // Each concept has 20 questions. Concept 7 has those with the IDs 7001 to 7020.
  void AddConcept(int id, std::optional<Decimal> age, std::optional<int> country, int type = Constants::Standard) {
    concepts.push_back({.id = id,
                        .concept_number = id + 100,
                        .kelvra_age = age,
                        .title = "T" + std::to_string(id),
                        .type_id = type,
                        .updated_at = "2026-01-0" + std::to_string(id % 9 + 1)});
    if (country) links.push_back({.id = 57, .country_id = *country, .concept_id = id});
    for (int number = 20; number >= 1; number--) {
      questions.push_back({.id = id * 1000 + number,
                           .concept_id = id,
                           .question_number = number,
                           .question = "?",
                           .question_type = number % 2 ? "tf" : "eqn"});
    }
  }

  std::vector<Question> questions;
  std::vector<Concept> concepts;
  std::vector<ConceptToCountry> links;
};

using IdList = std::vector<int64_t>;

}  // namespace

TEST_F(ContentDatabase, ListsTheQuestionsOfAConceptByNumber) {
  QuestionDAO& dao = Questions();
  EXPECT_EQ(Ids(Now(dao.GetQuestionsFromConceptId(7, /*startingNumber=*/16, /*numOfQuestions=*/3))),
            (IdList{7016, 7017, 7018}));
  EXPECT_EQ(Now(dao.GetQuestionsFromConceptId(7, 1, allQuestions)).size(), 20u);
  EXPECT_EQ(Now(dao.GetQuestionsFromConceptId(unknownConcept, 1, allQuestions)).size(), 0u);
}

TEST_F(ContentDatabase, FindsQuestionsByTheirIds) {
  constexpr int unknownQuestion = 5;
  EXPECT_EQ(Ids(Now(Questions().GetQuestionsFromIds({2003, unknownQuestion, 1004, 2003}))), (IdList{1004, 2003}));
  EXPECT_EQ(Now(Questions().GetQuestionFromId(7007))->question_number, 7);
}

TEST_F(ContentDatabase, KnowsTheHighestQuestionNumberOfAConcept) {
  QuestionDAO& dao = Questions();
  EXPECT_EQ(Now(dao.GetMaximumQuestionNumberFromConceptId(unknownConcept)), 0);
  EXPECT_EQ(Now(dao.GetMaximumQuestionNumbersFromConceptIds({3, unknownConcept})),
            (std::map<int32_t, int32_t>{{3, 20}}));
}

TEST_F(ContentDatabase, ListsTheFirstFifteenQuestionsOfAType) {
  QuestionDAO& dao = Questions();
  EXPECT_EQ(Now(dao.GetAllQuestionTypes()), (std::vector<std::string>{"eqn", "tf"}));
  const std::vector<Question> questions = Now(dao.GetQuestionsFromQuestionType("tf"));
  EXPECT_EQ(questions.size(), 15u);
  EXPECT_EQ(questions.front().id, 1019) << "they're in the order in which they were stored, with high numbers first";
}

TEST_F(ContentDatabase, FallsBackToEngland) {
  QuestionDAO& dao = Questions();
  EXPECT_EQ(Now(dao.GetQuestionFromConceptIdAndQuestionNumber(12, 3, canada))->id, 12003);
  EXPECT_FALSE(Now(dao.GetQuestionFromConceptIdAndQuestionNumber(21, 3, england))) << "only Canada has concept 21";

  // Falls back to England only if Canada has none of these questions.
  EXPECT_EQ(Ids(Now(dao.GetQuestionsFromConceptIdAndQuestionNumberPairs({{21, 3}, {12, 4}}, canada))), (IdList{21003}));
  EXPECT_EQ(Ids(Now(dao.GetQuestionsFromConceptIdAndQuestionNumberPairs({{1, 13}, {11, 3}, {12, 4}}, canada))),
            (IdList{1013, 11003, 12004}));
}

TEST_F(ContentDatabase, KnowsTheChildsCountry) {
  // Codes can have capitals, and must match exactly. Portugal has Brazil's content, and New Zealand has Australia's.
  // Unknown countries have England's.
  struct Case {
    const char* code;
    int id;
  };
  for (auto [code, id] : {Case{"", 1}, {"prt", 3}, {"nz", 2}, {"PRT", 1}, {"can", 1}, {"CAN", 5}, {"xx", 1}}) {
    ChildFrom(code);
    EXPECT_EQ(Now(Questions().GetCachedCountryId()), id) << code;
  }
}

TEST_F(ContentDatabase, CountsEveryCountryAsEnglandUntilItHasAListOfThem) {
  Questions().database->DeleteAll<Country>();
  ChildFrom("CAN");
  EXPECT_EQ(Now(Questions().GetCachedCountryId()), england);
  EXPECT_EQ(Now(Questions().GetCountryIdFromCountryCode("nz")), england);
}

TEST_F(ContentDatabase, ReturnsTheCodeOfACountryInLowerCase) {
  EXPECT_EQ(Now(Questions().GetCountryCodeFromCountryId(canada)), "can") << "stored as CAN";
  for (auto unknown : {std::optional<int>(), std::optional(0), std::optional(-1), std::optional(77)}) {
    EXPECT_EQ(Now(Questions().GetCountryCodeFromCountryId(unknown)), "eng");
  }
}

TEST_F(ContentDatabase, CountryWithFewerThanTwelveConceptsAlsoGetsEnglandsForOtherAges) {
  QuestionDAO& dao = Questions();
  const IdList onlyCanadas{21, 22, 23};
  const IdList withEnglands{21, 22, 23, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12};
  EXPECT_EQ(Ids(Now(dao.GetAllConceptData(canada))), withEnglands)
      << "England's concept 1 is left out, because Canada has its own for age 5.0";
  EXPECT_EQ(Ids(Now(dao.GetAllConceptIdsAndKelvraAgesWithColumns({}, canada))), withEnglands);
  EXPECT_EQ(Ids(Now(dao.GetAllConceptIdsAndKelvraAgesWithColumns({}, canada, /*shouldReattempt=*/false))), onlyCanadas);
}

TEST_F(ContentDatabase, ConceptsOnlyHaveTheRequestedColumnsAndTheirAge) {
  const Concept first = Now(Questions().GetAllConceptIdsAndKelvraAgesWithColumns({"title"}, england)).front();
  EXPECT_EQ(first.title, "T1");
  EXPECT_EQ(first.kelvra_age, Decimal(5));
  EXPECT_EQ(first.type_id, 0) << "the type wasn't requested";
}

TEST_F(ContentDatabase, OnlyExactNamesOfColumnsAreAccepted) {
  for (const char* refused : {"Title", "age", "title, id", "questions"}) {
    EXPECT_TRUE(Now(Questions().GetAllConceptIdsAndKelvraAgesWithColumns({refused}, england)).empty()) << refused;
  }
}

TEST_F(ContentDatabase, ConceptsForAssignmentsAreOnlyListedOnRequest) {
  QuestionDAO& dao = Questions();
  for (int type : {Constants::Standard, Constants::Custom, Constants::Inactive, Constants::AssignmentOnly}) {
    dao.InsertOrUpdateQuestionsAndConcepts({}, {{.id = 40 + type, .type_id = type}},
                                           {{.country_id = countryWithoutConcepts, .concept_id = 40 + type}});
  }
  auto listed = [&](bool includeAssignmentOnly) {
    return Ids(Now(dao.GetAllConceptIdsAndKelvraAgesWithColumns({}, countryWithoutConcepts, /*shouldReattempt=*/false,
                                                                includeAssignmentOnly)));
  };
  constexpr int standard = 41, assignmentOnly = 44;
  EXPECT_EQ(listed(false), (IdList{standard}));
  EXPECT_EQ(listed(true), (IdList{standard, assignmentOnly}));
}

TEST_F(ContentDatabase, NearestConceptIsFoundByAge) {
  QuestionDAO& dao = Questions();
  EXPECT_EQ(Now(dao.GetNearestConceptIdFromKelvraAge(Decimal(7.9), canada)), 22)
      << "concepts without an age are ignored";
  EXPECT_EQ(Now(dao.GetNearestConceptIdFromKelvraAge(Decimal(5.52), countryWithoutConcepts)), 6)
      << "England's concept for age 5.5";
}

TEST_F(ContentDatabase, RangeOfAgesIsCachedUntilTheChildSignsOut) {
  QuestionDAO& dao = Questions();
  const auto range = Now(dao.GetMaximumAndMinimumKelvraAges(canada));
  EXPECT_EQ(range->min, Decimal(5));
  EXPECT_EQ(range->max, Decimal(9));
  EXPECT_EQ(Now(dao.GetMaximumAndMinimumKelvraAges(england))->max, Decimal(9)) << "still Canada's range";
  dao.ClearCache();  // as at sign-out
  EXPECT_EQ(Now(dao.GetMaximumAndMinimumKelvraAges(countryWithoutConcepts))->max, *Decimal::Parse("6.1"))
      << "England's concepts count, and its last one is for age 6.1";
}

TEST_F(ContentDatabase, CurriculumCodesAreReadWithTheirConcepts) {
  QuestionDAO& dao = Questions();
  // Links have their own ID, that of the code, and that of the concept or country.
  const std::vector<ARE> codes{{.id = 1, .code = "R.1"}, {.id = 2, .code = "R.2"}, {.id = 3, .code = "foreign"}};
  const std::vector<AREToConcept> toConcepts{{1, 3, 7}, {2, 2, 7}, {3, 1, 7}, {4, 1, 8}};
  const std::vector<AREToCountry> toCountries{{1, 1, 1}, {2, 2, 1}, {3, 3, 5}};
  ASSERT_TRUE(dao.InsertOrUpdateAREs(codes, toConcepts, toCountries));
  const auto listed = Now(dao.GetConceptsWithARECodes({"title"}, 1));
  ASSERT_EQ(Ids(listed), (IdList{7, 8}));
  EXPECT_EQ(listed[0].ares.at(0).code, "R.2") << "the first link that is valid here";

  // The new links of code 2 replace its old one, which was link 2. Link 4 led from code 1 to concept 8, but now leads
  // from code 2 to concept 9. The other new link has no ID yet.
  ASSERT_TRUE(dao.InsertOrUpdateAREs({}, {{4, 2, 9}, {0, 2, 10}}, {}));
  EXPECT_EQ(Count("AREToConcept"), 4) << "links 1, 3 and 4, and the one without an ID";
  EXPECT_EQ(Ids(Now(dao.GetConceptsWithARECodes({}, 1))), (IdList{7, 9, 10}));
  EXPECT_EQ(Count("AREToCountry"), 3);
}

TEST_F(ContentDatabase, ConceptCanMoveToOtherCountries) {
  QuestionDAO& dao = Questions();
  // Concept 1 moves from country 1 to countries 2 and 3. The database replaces the IDs of the links.
  ASSERT_TRUE(dao.InsertOrUpdateQuestionsAndConcepts(
      {}, {}, {{.id = 57, .country_id = 2, .concept_id = 1}, {.id = 57, .country_id = 3, .concept_id = 1}}));
  EXPECT_EQ(dao.database->Query<int>("SELECT country_id FROM ConceptToCountry WHERE concept_id = 1 ORDER BY id"),
            (std::vector{2, 3}));
  EXPECT_EQ(Count("ConceptToCountry WHERE concept_id = 2"), 1) << "others keep theirs";
}

TEST_F(ContentDatabase, UpdateIsStoredCompletelyOrNotAtAll) {
  QuestionDAO& dao = Questions();
  // If a link can't be stored, the changed question isn't stored either.
  dao.database->Execute("CREATE TRIGGER full BEFORE INSERT ON ConceptToCountry BEGIN SELECT RAISE(ABORT, 'full'); END");
  EXPECT_FALSE(dao.InsertOrUpdateQuestionsAndConcepts({{.id = 1001, .question = "new"}}, {},
                                                      {{.id = 57, .country_id = 9, .concept_id = 1}}));
  EXPECT_EQ(Count("ConceptToCountry WHERE concept_id = 1 AND country_id = 1"), 1) << "the old link is still there";
  EXPECT_EQ(Now(dao.GetQuestionFromId(1001))->question, "?");
}

TEST_F(ContentDatabase, CanBeEmptied) {
  ASSERT_TRUE(Questions().TruncateQuestionsAndConcepts());
  EXPECT_TRUE(Now(Questions().GetAllConceptData(england)).empty());
}

// Concept 30 is a custom one, and 7 a standard one. The device doesn't have concept 99.
TEST_F(ContentDatabase, OnlyCustomAssignmentsIncludeTheirConcept) {
  QuestionDAO& dao = Questions();
  std::vector<AddedExtra> given;
  for (auto& text : {R"({"id":1,"concept_id":30,"user_id":42,"date_to_show":"2026-03-02","concept":{"id":30}})",
                     R"({"id":2,"concept_id":7,"user_id":42,"date_to_show":"2026-03-01","question_only":true})",
                     R"({"id":3,"concept_id":99,"user_id":42,"date_to_show":"2026-03-03"})",
                     R"({"id":4,"concept_id":7,"user_id":43,"date_to_show":"2026-03-03"})"}) {
    given.push_back(FromJson<AddedExtra>(Json::Parse(text)));
  }
  EXPECT_EQ(given[0].concept_->id, 30);
  ASSERT_TRUE(dao.InsertAssignments(given));

  const auto assignments = Now(dao.GetAssignments(42));
  ASSERT_EQ(Ids(assignments), (IdList{2, 1, 3}));
  EXPECT_FALSE(assignments[0].concept_);
  EXPECT_EQ(assignments[0].question_only, true);
  ASSERT_TRUE(assignments[1].concept_);
  EXPECT_EQ(assignments[1].concept_->questions.size(), 15u) << "an assignment has no more than 15 questions";

  // Assignment 3 has no type, because that would be the type of its concept.
  EXPECT_EQ(Ids(Now(dao.GetAssignments(42, Constants::Custom))), (IdList{1}));
  EXPECT_EQ(Ids(Now(dao.GetAssignments(42, Constants::Standard))), (IdList{2}));

  dao.DeleteAssignment(2);
  EXPECT_EQ(Ids(dao.GetAssignmentsFromIds({4, 2, 1})), (IdList{1, 4}));
}

TEST_F(ContentDatabase, ChangedWordListReplacesTheOldOne) {
  const std::vector<Question> words = {{.id = 77, .concept_id = 30, .question_number = 1, .question = "receive"}};
  ASSERT_TRUE(Questions().InsertOrUpdateQuestionsAndConcepts(
      words, {{.id = 30, .title = "Week 3", .type_id = Constants::Custom, .questions = words}}));
  EXPECT_EQ(Ids(Now(Questions().GetQuestionsFromConceptId(30, 1, 15))), (IdList{77}));
  EXPECT_EQ(Count("Question WHERE concept_id = 7"), 20);
}

TEST_F(ContentDatabase, AssignedConceptDoesntCountAsAContentUpdate) {
  QuestionDAO& dao = Questions();
  dao.InsertOrUpdateQuestionsAndConcepts({}, {{.id = 31, .type_id = Constants::Custom, .updated_at = "2026-03-09"}});
  EXPECT_EQ(Now(dao.GetRecentlyUpdatedConcept())->updated_at, "2026-01-09")
      << "or the app would never request earlier changes";
}

TEST_F(ContentDatabase, ReturnsEmptyResultsUntilOpenExceptForAgesWhichWait) {
  Questions().database = nullptr;  // as while the app starts
  EXPECT_EQ(Now(Questions().GetQuestionsCount()), 0);
  EXPECT_FALSE(Now(Questions().GetQuestionFromId(1001)));
  EXPECT_FALSE(Now(Questions().GetConceptsFromIds({1})));
  EXPECT_TRUE(Now(Questions().GetConceptsFromIds({})));
  EXPECT_FALSE(Questions().InsertAssignments({{.id = 1}}));
  EXPECT_TRUE(Questions().GetMaximumAndMinimumKelvraAges(1).IsRunning());
}
