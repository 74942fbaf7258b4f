#include <fmt/format.h>
#include <gmock/gmock.h>

#include <algorithm>
#include <functional>
#include <map>
#include <set>

#include "engine/storage/Files.h"
#include "engine/values/Chars.h"
#include "support/TemporaryFolder.h"
#include "tools/content/checks/CurriculumChecks.h"
#include "tools/content/curriculum/ContentDatabase.h"
#include "tools/content/questions/ProductNames.h"

namespace {

using enum CurriculumProduct;

// These concepts are complete. Each case breaks them in one place.
const std::string sums = R"(concept 1041, age 6.00: Sums
about: Adds.
topic: Adding
number: #count_star_{a} How many? | {a}
  where each a = 1..10
true: #count_ball_{a} There are {a}.
  where each a = 1..8
choice: What comes after {a}? | {a+1} | {a} | {a+2}
  where each a = 1..8
number: {a} + 1 = | {a+1}
  where each a = 1..8
number: Double {a}. | {2*a}
  where each a = 1..5
placement choice: Which is even? | 8 | 5 | 3
)";
const std::string words = R"(concept 5041, age 6.00: Animals
about: Spells.
topic: Words
cat (kat, cet)
dog
hen [A hen clucks.]
pig [A pig grunts.]
fox
duck: A duck swims.
fish [A fish swims.]
frog [A frog hops.]
lion: A lion roars.
cow
bee: A bee hums.
ant [An ant crawls.]
owl
bat
goat + pl = goats: Two goats ate.
)";

class CurriculumChecks : public testing::Test {
 protected:
  std::vector<CurriculumConcept> Read(CurriculumProduct product, const std::string& text) {
    EXPECT_TRUE(Files::Write(folder.path / ProductName(product) / "year-2.txt", text));
    return ReadCurriculum(folder.path, product);
  }
  // Returns the error message of this check, or "".
  static std::string ProblemsOf(const std::function<void(Problems&)>& check) {
    try {
      Problems problems;
      check(problems);
      problems.ThrowIfAny();
      return "";
    } catch (const std::exception& problem) {
      return problem.what();
    }
  }
  // If `expected` is "", there must be no problem.
  static void ExpectProblem(const std::string& problems, const std::string& expected) {
    if (expected.empty()) EXPECT_EQ(problems, "");
    else EXPECT_THAT(problems, testing::HasSubstr(expected));
  }

  TemporaryFolder folder;
};

}  // namespace

TEST_F(CurriculumChecks, ErrorsNameTheLineOfAnIncompleteConcept) {
  struct Case {
    CurriculumProduct product;
    const char *before, *after, *problem;
  };
  const std::string animals = Chars::ReplaceAll(words, "owl", "zebra");
  for (auto [product, before, after, problem] : std::vector<Case>{
           {Maths, "Sums", "Sums", ""},
           {Maths, "1..5", "1..4", ":1: this concept needs 40 questions, not 39"},
           {Maths, "true: #count_ball_{a} There are {a}.", "number: #count_ball_{a} Count. | {a}", "three kinds"},
           {Maths, "number: {a} + 1 = | {a+1}\n  where each a = 1..8\nnumber: Double {a}.",
            "---\nnumber: {a} + 1 = | {a+1}\n  where each a = 1..8\nnumber: Double {a}.", "five wordings, not 4"},
           {Maths, "Double {a}.", "How many? Twice {a}.",
            "\"How many?\" is the wording of more than a quarter of the questions: 15 of 40"},
           {Maths, "#count_ball_{a} ", "", "a third of the questions need a picture, not 10 of 40"},
           {Maths, "8 | 5 | 3", "8 | 5", "the placement test asks this question"},
           {Maths, "placement", "true: 1 is odd.\ntrue: 1 is odd.\nplacement", "twice in its concept"},
           {Maths, "1041", "1042", "this concept has no \"lesson 1042\""},
           {Spelling, "Animals", "Animals", ""},
           {Spelling, "kat", "cot", "the wrong spelling \"cot\" is a word"},
           {Spelling, "ant [An ant", "dog [A dog", "this word appears twice"},
           {Spelling, "bat\n", "", "this concept needs 15 words, not 14"},
           {Spelling, "zebra", "owl", "the games need a word"},
           {Spelling, ": Two goats ate.", "", ":18: \"goats\" is only heard"},
           {Spelling, " [A pig grunts.]", "", ":7: \"pig\" is only heard"},
           {Spelling, ": A duck swims.", "", ":9: \"duck\" is only heard"}}) {
    SCOPED_TRACE(after);
    const std::string& completeConcept = product == Maths ? sums : animals;
    const std::string message = ProblemsOf([&](Problems& problems) {
      const auto concepts = Read(product, Chars::ReplaceAll(completeConcept, before, after));
      CheckConcept(product, concepts.at(0), {.dictionary = {"cot"}, .lessons = {1041, 5041}}, problems);
    });
    ExpectProblem(message, problem);
  }
}

// Returns all concepts of English, without their questions: 20 for each year, and 20 more in between for `fullYears`.
static std::vector<CurriculumConcept> Heads(const std::set<int>& fullYears) {
  std::vector<CurriculumConcept> heads;
  auto add = [&](int id, int ageInHundredths, const char* topic) {
    const int year = std::min(ageInHundredths / 100 - 4, 8);
    const std::string file = year == 0 ? "reception" : fmt::format("year-{}", year);
    heads.push_back({.id = id,
                     .age = fmt::format("{}.{:02}", ageInHundredths / 100, ageInHundredths % 100),
                     .about = "Reads.",
                     .topic = topic,
                     .place = fmt::format("english/{}.txt:{}", file, id)});
  };
  constexpr int last = 180;  // for age 13, the end of the last year
  for (int i = 0; i <= last; ++i) {
    const char* topic = i % 5 == 0 ? "Reading comprehension" : "Nouns";
    add(2001 + i, 400 + 5 * i, topic);
    const bool isInFullYear = i < last && fullYears.contains(i / 20);
    if (isInFullYear) add(2201 + i, 402 + 5 * i, topic);
  }
  return heads;
}

TEST_F(CurriculumChecks, YearMustHaveFortyConcepts) {
  struct Case {
    std::function<void(std::vector<CurriculumConcept>&)> spoil;
    const char* problem;
  };
  auto find = [](auto& heads, int id) { return std::ranges::find(heads, id, &CurriculumConcept::id); };
  const Case cases[] = {
      {[](auto&) {}, ""},
      {[](auto& heads) { heads = Heads({0, 1, 2, 3, 4, 5, 6, 8}); }, "its year also needs \"concept 2341, age 11.02\""},
      {[&](auto& heads) { heads.erase(find(heads, 2031)); },
       "year-1.txt:2021: its year also needs \"concept 2031, age 5.50\""},
      {[&](auto& heads) { heads.erase(find(heads, 2270)); },
       "year-3.txt:2261: its year also needs \"concept 2270, age 7.47\""},
      {[&](auto& heads) { heads.erase(find(heads, 2181)); }, "needs \"concept 2181, age 13.00\""},
      {[&](auto& heads) { heads.push_back(*find(heads, 2380)); }, "concept 2380 is already at"},
      {[&](auto& heads) { find(heads, 2270)->age = "7.45"; }, "year-3.txt:2270: expected \"concept 2270, age 7.47\""},
      {[&](auto& heads) { find(heads, 2270)->id = 2190; }, "english has no concept 2190"},
      {[&](auto& heads) { find(heads, 2021)->place = "english/reception.txt:9"; }, "belongs in year-1.txt"},
      {[&](auto& heads) { std::swap(*find(heads, 2270), *find(heads, 2070)); },
       "the concept before this one has a higher age"},
      {[&](auto& heads) { find(heads, 2006)->about = ""; }, "this concept needs \"about:\""},
      {[&](auto& heads) { find(heads, 2266)->topic = "Nouns"; }, "year needs 8 concepts of \"Reading comprehension\""}};
  for (const auto& [spoil, problem] : cases) {
    SCOPED_TRACE(problem);
    std::vector<CurriculumConcept> heads = Heads({0, 1, 2, 3, 4, 5, 6, 7, 8});
    spoil(heads);
    ExpectProblem(ProblemsOf([&](Problems& problems) { CheckHeads(English, heads, problems); }), problem);
  }
}

TEST_F(CurriculumChecks, NoAnswerCanBeGuessedInAFullYear) {
  auto isTrue = [](const char* text) { return CurriculumQuestion{.type = "tf", .question = text, .a = "true"}; };
  auto isFalse = [](const char* text) { return CurriculumQuestion{.type = "tf", .question = text, .a = "false"}; };
  const CurriculumQuestion longest{.type = "multiplechoice", .question = "Which?", .a = "a cat", .b = "a", .c = "an"};
  CurriculumQuestion even = longest;
  even.b = "a dog";
  CurriculumQuestion shortest = longest;
  std::swap(shortest.a, shortest.b);
  auto choice = [](const char* text) {
    return CurriculumQuestion{.type = "multiplechoice", .question = text, .a = "map", .b = "mop"};
  };
  auto tiles = [](const char* text) {
    return CurriculumQuestion{.type = "ordering", .question = text, .a = "The cat", .b = "is", .c = "wet."};
  };
  auto bubbles = [](const char* text) {
    return CurriculumQuestion{.type = "wpop", .question = text, .a = "map|cap", .b = "mop"};
  };
  struct Case {
    CurriculumProduct product;
    std::vector<CurriculumQuestion> questions;
    const char* problem;
  };
  for (auto& [product, questions, problem] : std::vector<Case>{
           {Maths, {isTrue("7 + 5 = 12"), isFalse("8 + 5 = 12")}, ""},
           {Maths, {isTrue("Monday comes after Sunday."), isFalse("Sunday comes after Monday.")}, ""},
           {Maths, {isTrue("7 + 5 = 12"), isFalse("8 − 5 = 12")}, "\"7 + 5 = 12\" also needs a question"},
           {Maths,
            {isFalse("Tomorrow is yesterday."), isTrue("A week has seven days.")},
            "nearly the same words that is true"},
           {Maths, std::vector(20, isTrue("7")), "questions 11 to 20 need five wordings, not 1"},
           {English, std::vector(20, isTrue("Hens lay.")), "questions 11 to 20 need five wordings, not 1"},
           {English, {longest, longest, longest, longest, even, even}, ""},
           {English, {longest, longest, longest, longest, longest, even}, "the longest in 5 of 6"},
           {English, std::vector(6, shortest), "the shortest in 6 of 6"},
           {English, {isFalse("Hens bark.")}, "also need one that is true, because 1 of 1"},
           {English, {choice("Tap the word that you hear.")}, ""},
           {English, {choice("#cup Which word fits: \"map\" or \"mop\"?")}, ""},
           {English, {choice("Tap the word \"map\".")}, "must not show its answer"},
           {English, {bubbles("Pop the word \"cap\".")}, "must not show its answer"},
           {English, {tiles("Build this: The cat is wet.")}, "must not show its answer"}}) {
    SCOPED_TRACE(problem);
    std::vector<CurriculumConcept> concepts = {{.id = 1001, .age = "4.00", .questions = questions}};
    auto check = [&](Problems& problems) { CheckAnswersCannotBeGuessed(product, concepts, problems); };
    ExpectProblem(ProblemsOf(check), "");
    concepts.push_back({.id = 1201, .age = "4.02"});  // now its year is a full one
    ExpectProblem(ProblemsOf(check), problem);
  }
}

TEST_F(CurriculumChecks, StatutoryWordsAndTermsMustBeTaughtByTheirYear) {
  struct Case {
    CurriculumProduct product;
    const char *list, *problem;
  };
  const Case cases[] = {
      {Spelling, "spelling 2: cat, goats", ""},
      {Spelling, "spelling 2: cat, swims", "list.txt:1: \"swims\" must be in a concept by the end of year 2"},
      {Spelling, "spelling 1: cat", "\"cat\" must be in a concept by the end of year 1"},
      {Maths, "maths 3: even, double", ""},
      {Maths, "maths 3: eve", "\"eve\" must be in"},
      {Maths, "english 3: noun", ""}};
  for (const auto& [product, list, problem] : cases) {
    const auto concepts = Read(product, product == Maths ? sums : words);
    const CurriculumDemands demands{.statutory = ReadStatutoryLists(LinesOfText(list, "list.txt"))};
    auto check = [&](Problems& problems) { CheckStatutory(product, concepts, demands, problems); };
    ExpectProblem(ProblemsOf(check), problem);
  }
}

TEST_F(CurriculumChecks, WordsAreInTwoConceptsAtMost) {
  const std::string twoConcepts = words + Chars::ReplaceAll(words, "5041", "5042");
  const std::string withThird = twoConcepts + "concept 5043, age 6.10: More\ndog\n";
  auto problemsOf = [&](const std::string& text) {
    return ProblemsOf([&](Problems& problems) { CheckWordsComeTwiceAtMost(Read(Spelling, text), problems); });
  };
  ExpectProblem(problemsOf(twoConcepts), "");
  ExpectProblem(problemsOf(withThird), ":38: \"dog\" is already in 5041 and 5042");
}

TEST_F(CurriculumChecks, StylesMustBeUsedOftenAndInThreeYears) {
  struct Case {
    std::vector<const char*> ages;
    size_t otherQuestions, clockQuestions;  // in each concept, in this order
    const char* problem;
  };
  const Case cases[] = {{{"5.0", "6.0", "7.0"}, 16, 4, ""},
                        {{"5.0", "6.0", "7.0"}, 17, 4, "not 9 times in 3"},  // only the first 20 questions count
                        {{"5.0", "5.5", "7.0"}, 0, 4, "not 12 times in 2"}};
  for (const auto& [ages, otherQuestions, clockQuestions, problem] : cases) {
    std::vector<CurriculumConcept> concepts;
    for (const char* age : ages) {
      auto& questions = concepts.emplace_back(CurriculumConcept{.age = age}).questions;
      questions.resize(otherQuestions, {.type = "eqn"});
      questions.resize(otherQuestions + clockQuestions, {.type = "clock"});
    }
    auto check = [&](Problems& problems) {
      CheckStylesAreUsed(concepts, {{.type = "clock"}, {.type = "copy"}}, problems);
    };
    ExpectProblem(ProblemsOf(check), problem);
  }
}

TEST_F(CurriculumChecks, HundredthConceptGetsNumberOneHundred) {
  Read(Maths, "concept 1100, age 8.95: Now\ntrue: 1 is odd.\n");
  ContentRows rows = MakeContentRows(ReadCurriculum(folder.path, Maths));
  ASSERT_EQ(rows.concepts.size(), 1u);
  EXPECT_EQ(rows.concepts[0].concept_number, 100) << "0 would mean that the concept doesn't exist";
}

TEST_F(CurriculumChecks, InsertedConceptDoesntChangeOtherCodes) {
  std::map<int, std::string> codes;
  for (const ARE& code : MakeContentRows(Heads({3})).codes) codes[code.id] = code.code;
  for (auto [conceptId, code] :
       {std::pair(2001, "R.1"), {2061, "Y3.1"}, {2261, "Y3.21"}, {2062, "Y3.2"}, {2280, "Y3.40"}, {2081, "Y4.1"}})
    EXPECT_EQ(codes[conceptId], code) << conceptId;
}

TEST_F(CurriculumChecks, PlacementTestQuestionIsAtItsFixedNumber) {
  EXPECT_EQ(Read(Maths, sums)[0].questions.at(9).question, "Which is even?");
  EXPECT_EQ(Read(English, sums)[0].questions.at(10).question, "Which is even?");
  for (auto [lastWord, sentence] : {std::pair{"goats: Two goats ate.", "Two goats ate."},
                                    {"goats", ""},
                                    {"goats (gotes, goets): Two goats ate.", "Two goats ate."}}) {
    const std::string text = Chars::ReplaceAll(words, "goat + pl = goats: Two goats ate.", lastWord);
    const auto questions = Read(Spelling, text)[0].questions;
    EXPECT_EQ(questions.at(19).type + " " + questions[19].question + " " + questions[19].d,
              fmt::format("typete goats {}", sentence));
    EXPECT_NE(questions[14].type, "typete");
  }
}

TEST_F(CurriculumChecks, EverySecondConceptStartsWithAFalseStatement) {
  std::string text = "true: A\nnumber: 1 + 1 = | 2\nfalse: B\ntrue: C\n";
  for (int i = 2; i < 8; ++i) text += fmt::format("number: {} + 1 = | {}\n", i, i + 1);
  text += "false: D\ntrue: E\n";  // questions 11 and 12, which are for later practice
  for (auto [id, expected] : {std::pair{1041, "A.BC......ED"}, {1042, "B.AC......DE"}}) {
    std::string order;
    const auto concepts = Read(Maths, fmt::format("concept {}, age 6.00: Sums\n{}", id, text));
    for (const CurriculumQuestion& question : concepts.at(0).questions)
      order += question.type == "tf" ? question.question : ".";
    EXPECT_EQ(order, expected);
  }
}

TEST_F(CurriculumChecks, AWordKeepsItsOwnHintInTheTest) {
  const std::string text = Chars::ReplaceAll(words, "topic: Words\n", "topic: Words\nhint: Listen.\n");
  auto questions = Read(Spelling, Chars::ReplaceAll(text, "\npig", "\n  hint: It clucks.\npig"))[0].questions;
  for (const CurriculumQuestion& question : questions)
    EXPECT_EQ(question.hint, question.question == "hen" ? "It clucks." : "Listen.") << question.question;
  EXPECT_EQ(questions.at(15).question, "hen");
}

TEST_F(CurriculumChecks, WordBuildingQuestionHasASentenceButTheTestHasNone) {
  auto questions = Read(Spelling, words)[0].questions;
  auto fields = [&](int i) { return std::tuple(questions.at(i).type, questions[i].question, questions[i].d); };
  EXPECT_EQ(fields(2), std::tuple("anat", "hen", "A hen clucks."));
  EXPECT_EQ(fields(15), std::tuple("lcwc", "hen", ""));
}
