#include <fmt/format.h>
#include <gmock/gmock.h>

#include <algorithm>
#include <functional>
#include <map>
#include <ranges>
#include <set>

#include "engine/storage/Files.h"
#include "engine/values/Chars.h"
#include "support/TemporaryFolder.h"
#include "tools/content/checks/CurriculumChecks.h"
#include "tools/content/curriculum/ContentDatabase.h"
#include "tools/content/questions/ProductNames.h"

namespace {

using enum CurriculumProduct;

class CurriculumChecks : public testing::Test {
 protected:
  // Two complete concepts, which most tests break in one place. Every third word is asked again in the test at the end.
  static constexpr char sums[] = R"(concept 1041, age 6.00: Sums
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
  static constexpr char words[] = R"(concept 5041, age 6.00: Animals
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
  const std::string wordsForGames = Chars::ReplaceAll(words, "owl", "zebra");  // the games need a longer one
  for (auto [product, before, after, problem] : std::vector<Case>{
           {Maths, "Sums", "Sums", ""},  // complete
           {Maths, "1..5", "1..4", ":1: this concept needs 40 questions, not 39"},
           {Maths, "true: #count_ball_{a} There are {a}.", "number: #count_ball_{a} Count. | {a}",
            "questions 1 to 10 need three kinds of question, not 2"},
           {Maths, "number: {a} + 1 = | {a+1}\n  where each a = 1..8\nnumber: Double {a}.",
            "---\nnumber: {a} + 1 = | {a+1}\n  where each a = 1..8\nnumber: Double {a}.",
            "questions 1 to 10 need five wordings, not 4"},
           {Maths, "Double {a}.", "How many? Twice {a}.",
            "\"How many?\" is the wording of more than a quarter of the questions: 15 of 40"},
           {Maths, "#count_ball_{a} ", "", "a third of the questions need a picture, not 10 of 40"},
           {Maths, "8 | 5 | 3", "8 | 5", "the placement test asks this question, but it is too easy to guess"},
           {Maths, "placement", "true: 1 is odd.\ntrue: 1 is odd.\nplacement", "twice in its concept"},
           {Maths, "1041", "1042", "this concept has no \"lesson 1042\""},
           {Maths, "1041", "sums", ":1: the ID must be a number such as 1070, not \"sums\""},
           {Maths, "age 6.00", "age (69+t)/10", ":1: the age must be a number such as 5.20, not \"(69+t)/10\""},
           {Spelling, "Animals", "Animals", ""},  // complete
           {Spelling, "kat", "cot", "the wrong spelling \"cot\" is a word"},
           {Spelling, "ant [An ant", "dog [A dog", "this word appears twice"},
           {Spelling, "bat\n", "", "this concept needs 15 words, not 14"},
           {Spelling, "zebra", "owl", "the games need a word of 5 to 8 plain letters"},
           {Spelling, ": Two goats ate.", "", ":18: \"goats\" is only heard, so it needs a sentence"},
           {Spelling, " [A pig grunts.]", "", ":7: \"pig\" is only heard"},
           {Spelling, ": A lion roars.", "", ":12: \"lion\" is only heard"}}) {
    SCOPED_TRACE(after);
    const std::string completeConcept = product == Maths ? sums : wordsForGames;
    const std::string message = ProblemsOf([&](Problems& problems) {
      const auto concepts = Read(product, Chars::ReplaceAll(completeConcept, before, after));
      CheckConcept(product, concepts.at(0), {.dictionary = {"cot"}, .lessons = {1041, 5041}}, problems);
    });
    ExpectProblem(message, problem);
  }
}

using Concepts = std::vector<CurriculumConcept>;

// The concepts of English, without their questions. Each school year has 20. A full year has 20 more, which are for the
// ages in between. There's also concept 2181, for age 13.00.
//
//              each year has                          a full year also has
//   reception  2001 (age 4.00), 2002 (4.05) to 2020   2201 (age 4.02), 2202 (4.07) to 2220
//   year 1     2021 (age 5.00) to 2040                2221 (age 5.02) to 2240
//   year 3     2061 (age 7.00) to 2080                2261 (age 7.02) to 2280
class ConceptsOfEnglish : public CurriculumChecks {
 protected:
  const std::set<int> allYears = {0, 1, 2, 3, 4, 5, 6, 7, 8};

  static Concepts WithFullYears(const std::set<int>& fullYears) {
    Concepts concepts;
    auto add = [&](int id, int ageInHundredths, const char* topic) {
      const int year = std::min(ageInHundredths / 100 - 4, 8);
      const std::string file = year == 0 ? "reception" : fmt::format("year-{}", year);
      concepts.push_back({.id = id,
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
    return concepts;
  }
  static Concepts::iterator Find(Concepts& concepts, int id) {
    return std::ranges::find(concepts, id, &CurriculumConcept::id);
  }

  struct Case {
    std::function<void(Concepts&)> spoil;
    const char* problem;
  };
  void ExpectProblems(const std::vector<Case>& cases) {
    for (const auto& [spoil, problem] : cases) {
      SCOPED_TRACE(problem);
      Concepts concepts = WithFullYears(allYears);
      spoil(concepts);
      ExpectProblem(ProblemsOf([&](Problems& problems) { CheckHeads(English, concepts, problems); }), problem);
    }
  }
};

TEST_F(ConceptsOfEnglish, YearMustHaveAllForty) {
  ExpectProblems(
      {{[](Concepts&) {}, ""},
       {[](Concepts& concepts) { concepts = WithFullYears({0, 1, 2, 3, 4, 5, 6, 8}); },  // not 7
        "its year also needs \"concept 2341, age 11.02\""},
       {[](Concepts& concepts) { concepts.erase(Find(concepts, 2031)); },
        "year-1.txt:2021: its year also needs \"concept 2031, age 5.50\""},
       {[](Concepts& concepts) { concepts.erase(Find(concepts, 2270)); },
        "year-3.txt:2261: its year also needs \"concept 2270, age 7.47\""},
       {[](Concepts& concepts) { concepts.erase(Find(concepts, 2181)); }, "needs \"concept 2181, age 13.00\""},
       {[](Concepts& concepts) { concepts.push_back(*Find(concepts, 2380)); }, "concept 2380 is already at"}});
}

TEST_F(ConceptsOfEnglish, EachMustHaveTheRightAgeFileAndPlace) {
  ExpectProblems(
      {{[](Concepts& concepts) { Find(concepts, 2270)->age = "7.45"; },
        "year-3.txt:2270: expected \"concept 2270, age 7.47\""},
       {[](Concepts& concepts) { Find(concepts, 2270)->id = 2190; }, "english has no concept 2190"},
       {[](Concepts& concepts) { Find(concepts, 2021)->place = "english/reception.txt:9"; }, "belongs in year-1.txt"},
       {[](Concepts& concepts) { std::swap(*Find(concepts, 2270), *Find(concepts, 2070)); },
        "the concept before this one has a higher age"}});
}

TEST_F(ConceptsOfEnglish, EachNeedsASummaryAndAYearNeedsEnoughComprehension) {
  ExpectProblems({{[](Concepts& concepts) { Find(concepts, 2006)->about = ""; }, "this concept needs \"about:\""},
                  {[](Concepts& concepts) { Find(concepts, 2266)->topic = "Nouns"; },
                   "year needs 8 concepts of \"Reading comprehension\""}});
}

// The app shows codes such as "Y3.1".
TEST_F(ConceptsOfEnglish, ConceptInsertedBetweenTwoOthersDoesntChangeTheirCodes) {
  auto codesOf = [](const Concepts& concepts) {
    std::map<int, std::string> codes;
    for (const ARE& code : MakeContentRows(concepts).codes) codes[code.id] = code.code;
    return codes;
  };
  const std::map<int, std::string> codesBefore = codesOf(WithFullYears({}));
  std::map<int, std::string> codes = codesOf(WithFullYears({3}));  // year 3 has 20 new concepts between its old ones
  for (const auto& [conceptId, code] : codesBefore) EXPECT_EQ(codes[conceptId], code) << conceptId;

  const struct {
    const char* what;
    int conceptId;
    std::string code;
  } cases[] = {{"the first in reception", 2001, "R.1"}, {"the first in year 3", 2061, "Y3.1"},
               {"the second in year 3", 2062, "Y3.2"},  {"a new one between these two", 2261, "Y3.21"},
               {"the last new one", 2280, "Y3.40"},     {"the first in year 4", 2081, "Y4.1"}};
  for (const auto& [what, conceptId, code] : cases) EXPECT_EQ(codes[conceptId], code) << what;
}

using Questions = std::vector<CurriculumQuestion>;

class GuessedAnswers : public CurriculumChecks {
 protected:
  struct Case {
    Questions questions;  // of a concept for children aged 4
    const char* problem;
  };
  // Years that are still being written aren't checked. A year is finished if it has concepts for the ages in between,
  // such as 4.02.
  static void ExpectProblems(CurriculumProduct product, const std::vector<Case>& cases) {
    for (const auto& [questions, problem] : cases) {
      SCOPED_TRACE(problem);
      std::vector<CurriculumConcept> concepts = {{.id = 1001, .age = "4.00", .questions = questions}};
      auto check = [&](Problems& problems) { CheckAnswersCannotBeGuessed(product, concepts, problems); };
      ExpectProblem(ProblemsOf(check), "");
      concepts.push_back({.id = 1201, .age = "4.02"});
      ExpectProblem(ProblemsOf(check), problem);
    }
  }

  static CurriculumQuestion True(const char* text) { return {.type = "tf", .question = text, .a = "true"}; }
  static CurriculumQuestion False(const char* text) { return {.type = "tf", .question = text, .a = "false"}; }
};

TEST_F(GuessedAnswers, TrueStatementNeedsAFalseOneInNearlyTheSameWords) {
  ExpectProblems(Maths, {{{True("7 + 5 = 12"), False("8 + 5 = 12")}, ""},
                         {{True("Monday comes after Sunday."), False("Sunday comes after Monday.")}, ""},
                         {{True("7 + 5 = 12"), False("8 − 5 = 12")}, "\"7 + 5 = 12\" also needs a question"},
                         {{False("Tomorrow is yesterday."), True("A week has seven days.")},
                          "\"Tomorrow is yesterday.\" also needs a question with nearly the same words that is true"}});
}

TEST_F(GuessedAnswers, LessonsMustNotAllBeginWithTheSameAnswer) {
  ExpectProblems(English, {{{False("Hens bark.")}, "also need one that is true, because 1 of 1"}});
}

TEST_F(GuessedAnswers, QuestionsForPracticeNeedSeveralWordings) {
  ExpectProblems(Maths, {{Questions(20, True("7")), "questions 11 to 20 need five wordings, not 1"}});
  ExpectProblems(English, {{Questions(20, True("Hens lay.")), "questions 11 to 20 need five wordings, not 1"}});
}

TEST_F(GuessedAnswers, RightAnswerMustNotUsuallyBeTheLongestOrTheShortest) {
  auto choice = [](const char* right, const char* wrong) {
    return CurriculumQuestion{.type = "multiplechoice", .question = "Which?", .a = right, .b = wrong, .c = "an"};
  };
  const CurriculumQuestion longest = choice("a cat", "a");
  const CurriculumQuestion shortest = choice("a", "a cat");
  const CurriculumQuestion even = choice("a cat", "a dog");
  ExpectProblems(English, {{{longest, longest, longest, longest, even, even}, ""},
                           {{longest, longest, longest, longest, longest, even}, "the longest in 5 of 6"},
                           {Questions(6, shortest), "the shortest in 6 of 6"}});
}

// Children who can't read yet would find the answer by its shape.
TEST_F(GuessedAnswers, QuestionMustNotShowOnlyTheRightWord) {
  auto choice = [](const char* text) {
    return CurriculumQuestion{.type = "multiplechoice", .question = text, .a = "map", .b = "mop"};
  };
  auto tiles = [](const char* text) {
    return CurriculumQuestion{.type = "ordering", .question = text, .a = "The cat", .b = "is", .c = "wet."};
  };
  auto bubbles = [](const char* text) {
    return CurriculumQuestion{.type = "wpop", .question = text, .a = "map|cap", .b = "mop"};
  };
  ExpectProblems(English, {{{choice("Tap the word that you hear.")}, ""},
                           {{choice("#cup Which word fits: \"map\" or \"mop\"?")}, ""},
                           {{choice("Tap the word \"map\".")}, "must not show its answer"},
                           {{bubbles("Pop the word \"cap\".")}, "must not show its answer"},
                           {{tiles("Build this: The cat is wet.")}, "must not show its answer"}});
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
  const std::string twoConcepts = words + Chars::ReplaceAll(words, "5041", "5042");  // with the same words
  const std::string withThird = twoConcepts + "concept 5043, age 6.10: More\ndog\n";
  auto problemsOf = [&](const std::string& text) {
    return ProblemsOf([&](Problems& problems) { CheckWordsComeTwiceAtMost(Read(Spelling, text), problems); });
  };
  ExpectProblem(problemsOf(twoConcepts), "");
  const auto lastLine = std::ranges::count(withThird, '\n');
  ExpectProblem(problemsOf(withThird), fmt::format(":{}: \"dog\" is already in 5041 and 5042", lastLine));
}

TEST_F(CurriculumChecks, StylesMustBeUsedTwelveTimesAndInThreeYears) {
  struct Case {
    std::vector<const char*> ages;
    size_t otherQuestions, clockQuestions;  // in each concept, in this order
    const char* problem;
  };
  const char* const tooFew = "\"clock\" must be used twelve times and in three years, not 9 times in 3";
  const char* const tooFewYears = "\"clock\" must be used twelve times and in three years, not 12 times in 2";
  const Case cases[] = {{{"5.0", "6.0", "7.0"}, 16, 4, ""},
                        {{"5.0", "6.0", "7.0"}, 17, 4, tooFew},  // only the first 20 questions count
                        {{"5.0", "5.5", "7.0"}, 0, 4, tooFewYears}};
  for (const auto& [ages, otherQuestions, clockQuestions, problem] : cases) {
    std::vector<CurriculumConcept> concepts;
    for (const char* age : ages) {
      auto& questions = concepts.emplace_back(CurriculumConcept{.age = age}).questions;
      questions.resize(otherQuestions, {.type = "eqn"});
      questions.resize(otherQuestions + clockQuestions, {.type = "clock"});
    }
    // "copy" is only another name for the style "ordering", so nobody has to use it.
    const std::vector<CurriculumQuestion> samples = {{.type = "clock"}, {.type = "copy"}};
    auto check = [&](Problems& problems) { CheckStylesAreUsed(concepts, samples, problems); };
    ExpectProblem(ProblemsOf(check), problem);
  }
}

// Some editors add a byte order mark, end lines with "\r\n", or indent with tabs.
TEST_F(CurriculumChecks, FilesFromAnyEditorGiveTheSameQuestions) {
  for (const auto& [product, text] : {std::pair{Maths, sums}, {Spelling, words}}) {
    const std::string withTabs = Chars::ReplaceAll(text, "\n  ", "\n\t");
    const auto fromOtherEditor = Read(product, "\xEF\xBB\xBF" + Chars::ReplaceAll(withTabs, "\n", "\r\n"));
    const auto expected = Read(product, text);
    ASSERT_EQ(fromOtherEditor.size(), 1u);
    EXPECT_EQ(fromOtherEditor[0].title, expected.at(0).title);
    EXPECT_EQ(fromOtherEditor[0].questions, expected[0].questions);
  }
}

TEST_F(CurriculumChecks, HundredthConceptGetsNumberOneHundred) {
  const ContentRows rows = MakeContentRows(Read(Maths, "concept 1100, age 8.95: Now\ntrue: 1 is odd.\n"));
  ASSERT_EQ(rows.concepts.size(), 1u);
  EXPECT_EQ(rows.concepts[0].concept_number, 100) << "0 would mean that the concept doesn't exist";
}

TEST_F(CurriculumChecks, PlacementTestQuestionIsAtItsFixedNumber) {
  constexpr size_t numberInMaths = 10, numberInEnglish = 11;
  EXPECT_EQ(Read(Maths, sums)[0].questions.at(numberInMaths - 1).question, "Which is even?");
  EXPECT_EQ(Read(English, sums)[0].questions.at(numberInEnglish - 1).question, "Which is even?");
}

// A spelling concept has 15 words and then a short test, which asks for some of them again. The placement test uses its
// last question.
TEST_F(CurriculumChecks, LastWordIsOnlyDictatedInTheTest) {
  constexpr size_t lastWord = 14, endOfTest = 19;
  const std::string dictation = "typete";
  for (auto [line, sentence] : {std::pair{"goats: Two goats ate.", "Two goats ate."},
                                {"goats", ""},
                                {"goats (gotes, goets): Two goats ate.", "Two goats ate."}}) {
    const std::string text = Chars::ReplaceAll(words, "goat + pl = goats: Two goats ate.", line);
    const auto questions = Read(Spelling, text)[0].questions;
    EXPECT_EQ(questions.at(endOfTest).type, dictation);
    EXPECT_EQ(questions[endOfTest].question, "goats");
    EXPECT_EQ(questions[endOfTest].d, sentence);
    EXPECT_NE(questions[lastWord].type, dictation) << "the child should see the word first";
  }
}

TEST_F(CurriculumChecks, EverySecondConceptStartsWithAFalseStatement) {
  std::string text = "true: T1\nnumber: 1 + 1 = | 2\nfalse: F1\ntrue: T2\n";
  for (int i = 2; i < 8; ++i) text += fmt::format("number: {} + 1 = | {}\n", i, i + 1);
  text += "false: F2\ntrue: T3\n";  // questions 11 and 12, which are for later practice
  for (auto [id, expected] :
       {std::pair{1041, "T1 . F1 T2 . . . . . . T3 F2 "}, {1042, "F1 . T1 T2 . . . . . . F2 T3 "}}) {
    std::string order;
    const auto concepts = Read(Maths, fmt::format("concept {}, age 6.00: Sums\n{}", id, text));
    for (const CurriculumQuestion& question : concepts.at(0).questions)
      order += (question.type == "tf" ? question.question : ".") + " ";
    EXPECT_EQ(order, expected);
  }
}

TEST_F(CurriculumChecks, AWordKeepsItsOwnHintInTheTest) {
  const std::string withHint = Chars::ReplaceAll(words, "topic: Words\n", "topic: Words\nhint: Listen.\n");
  const std::string withTwoHints =
      Chars::ReplaceAll(withHint, "hen [A hen clucks.]\n", "hen [A hen clucks.]\n  hint: It clucks.\n");
  const auto questions = Read(Spelling, withTwoHints)[0].questions;
  for (const CurriculumQuestion& question : questions)
    EXPECT_EQ(question.hint, question.question == "hen" ? "It clucks." : "Listen.") << question.question;

  constexpr size_t startOfTest = 15;
  EXPECT_EQ(questions.at(startOfTest).question, "hen");
}

// Otherwise, a child who can't spell yet never gets past a test.
TEST_F(CurriculumChecks, SpellingTestShowsTwoWordsAndDictatesTheOthers) {
  const auto questions = Read(Spelling, words)[0].questions;
  std::vector<std::string> test;
  for (const CurriculumQuestion& question : questions | std::views::drop(15))
    test.push_back(question.type + ": " + question.question + ", " + question.d);
  EXPECT_THAT(test, testing::ElementsAre("lcwc: hen, ", "lcwc: duck, ", "typete: lion, A lion roars.",
                                         "typete: ant, An ant crawls.", "typete: goats, Two goats ate."));
}
