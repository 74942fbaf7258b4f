// Plays author: goes through every question that the products ask.
#include <gtest/gtest.h>

#include <fstream>
#include <regex>
#include <set>

#include "engine/assets/Catalogue.h"
#include "tools/content/Curriculum.h"
#include "tools/content/checks/RowCheck.h"
#include "tools/content/questions/RowPictures.h"

namespace {

const std::vector<CurriculumConcept>& QuestionsOf(CurriculumProduct product) {
  static std::map<CurriculumProduct, std::vector<CurriculumConcept>> all;
  auto& concepts = all[product];
  if (concepts.empty()) concepts = ReadCurriculum("content/questions", product);
  return concepts;
}

constexpr CurriculumProduct everyProduct[] = {CurriculumProduct::Maths, CurriculumProduct::English,
                                              CurriculumProduct::Tables, CurriculumProduct::Spelling};

// Questions in words whose answer can be worked out from the words.
struct WordedSum {
  std::regex words;
  double (*answer)(double, double);
};

std::optional<double> Expected(const CurriculumQuestion& question) {
  static const WordedSum sums[] = {
      {std::regex("^What is ([0-9.]+)% of ([0-9,]+)\\?"), [](double a, double b) { return a * b / 100; }},
      {std::regex("^What is half of ([0-9]+)()\\?"), [](double a, double) { return a / 2; }},
      {std::regex("^What is (\\{\\{[0-9]+/[0-9]+\\}\\}) of ([0-9]+)\\?"), [](double a, double b) { return a * b; }},
      {std::regex("^What is ([0-9]+) multiplied by ([0-9]+)\\?"), [](double a, double b) { return a * b; }},
      {std::regex("^Round ([0-9,]+) to the nearest ([0-9,]+)\\."),
       [](double a, double b) { return std::floor(a / b + 0.5) * b; }},
      {std::regex("^#count_[a-z]+_([0-9]+)() How many .* are there"), [](double a, double) { return a; }}};
  std::string shown = ShownText(question);
  if (shown.ends_with(" =")) {
    size_t sentence = shown.find(". ");
    return AmountOf(shown.substr(0, shown.size() - 2).substr(sentence == shown.npos ? 0 : sentence + 2));
  }
  for (auto& [words, answer] : sums) {
    std::smatch found;
    if (std::regex_search(question.question, found, words))
      return answer(*AmountOf(found[1]), AmountOf(found[2]).value_or(0));
  }
  return {};
}

std::optional<double> GivenAnswer(const CurriculumQuestion& question) {
  if (question.type != "fraction") return AmountOf(question.a);
  size_t fraction = question.a.find(' ') + 1;  // 0 without a whole number
  return AmountOf(question.a.substr(0, fraction) + "{{" + question.a.substr(fraction) + "}}");
}

// "7 × ? = 56" with the answer put in, and statements such as "3 + 4 = 7": whether both sides agree.
std::optional<bool> Agrees(const CurriculumQuestion& question) {
  std::string shown = ShownText(question), ending = ". What number is missing?";
  if (shown.ends_with(ending)) shown.resize(shown.size() - ending.size());
  if (!shown.contains(" = ")) return {};
  if (size_t gap = shown.find('?'); gap != shown.npos) shown.replace(gap, 1, question.a);
  size_t equals = shown.find(" = ");
  auto left = AmountOf(shown.substr(0, equals)), right = AmountOf(shown.substr(equals + 3));
  return left && right ? std::optional(IsSameAmount(*left, *right)) : std::nullopt;
}

struct ProductPlan {
  CurriculumProduct product;
  std::vector<int> firstIds;
  int concepts;
  double firstAge, ageStep;
  size_t fewestQuestions, mostQuestions;
};

}  // namespace

TEST(QuestionsTest, ConceptsHaveTheirIdsAgesAndNumberOfQuestions) {
  for (const ProductPlan& plan : {ProductPlan{CurriculumProduct::Maths, {1001}, 46, 4, 0.2, 20, 30},
                                  ProductPlan{CurriculumProduct::English, {2001}, 46, 4, 0.2, 20, 20},
                                  ProductPlan{CurriculumProduct::Tables, {1, 401}, 12, 7, 0.1, 60, 60},
                                  ProductPlan{CurriculumProduct::Spelling, {5001}, 46, 4, 0.2, 20, 20}}) {
    auto& concepts = QuestionsOf(plan.product);
    ASSERT_EQ(concepts.size(), plan.firstIds.size() * plan.concepts);
    for (size_t i = 0; i < concepts.size(); ++i) {
      const CurriculumConcept& learned = concepts[i];
      SCOPED_TRACE(learned.title);
      int place = i % plan.concepts;
      EXPECT_EQ(learned.id, plan.firstIds[i / plan.concepts] + place);
      EXPECT_NEAR(std::stod(learned.age), plan.firstAge + place * plan.ageStep, 1e-9);
      EXPECT_GE(learned.questions.size(), plan.fewestQuestions);
      EXPECT_LE(learned.questions.size(), plan.mostQuestions);
      EXPECT_FALSE(learned.title.empty() || learned.about.empty());
    }
  }
}

TEST(QuestionsTest, EveryQuestionCanBePlayedAndComesOnce) {
  for (auto product : everyProduct) {
    for (const CurriculumConcept& learned : QuestionsOf(product)) {
      std::set<std::string> seen;
      for (const CurriculumQuestion& question : learned.questions) {
        std::string row =
            std::to_string(learned.id) + " " + question.type + " " + question.question + " | " + question.a;
        EXPECT_EQ(RowProblem({question, product}), "") << row;
        std::string identity = question.question + "|" + question.a + "|" + question.b + "|" + question.c + "|" +
                               question.d + "|" + question.type;
        EXPECT_TRUE(seen.insert(identity).second) << "twice: " << row;
      }
    }
  }
}

TEST(QuestionsTest, SumsAreRight) {
  int checked = 0;
  for (auto product : {CurriculumProduct::Maths, CurriculumProduct::Tables}) {
    for (const CurriculumConcept& learned : QuestionsOf(product)) {
      for (const CurriculumQuestion& question : learned.questions) {
        std::string row = std::to_string(learned.id) + " " + question.question + " | " + question.a;
        if (auto agrees = Agrees(question)) {
          EXPECT_EQ(*agrees, question.a != "false") << row;
          ++checked;
        } else if (auto expected = Expected(question); expected && question.type != "tf") {
          auto given = GivenAnswer(question);
          if (!given) continue;  // "14 remainder 1"
          EXPECT_TRUE(IsSameAmount(*given, *expected)) << row << ", expected " << *expected;
          ++checked;
        }
      }
    }
  }
  EXPECT_GT(checked, 1800) << "the sums are no longer recognised";
}

TEST(QuestionsTest, PlacementQuestionsAreHardToGuess) {
  for (auto [product, number] : {std::pair{CurriculumProduct::Maths, 10}, {CurriculumProduct::English, 11}}) {
    for (const CurriculumConcept& learned : QuestionsOf(product)) {
      const CurriculumQuestion& question = learned.questions[number - 1];
      EXPECT_NE(question.type, "tf") << learned.id;
      EXPECT_TRUE(question.type != "multiplechoice" || FilledFields(question).size() >= 3) << learned.id;
    }
  }
}

TEST(QuestionsTest, SpellingEndsWithFiveWordsOfItsFifteen) {
  for (const CurriculumConcept& learned : QuestionsOf(CurriculumProduct::Spelling)) {
    std::set<std::string> words;
    bool gameWord = false;
    for (int i = 0; i < 15; ++i) {
      const CurriculumQuestion& question = learned.questions[i];
      words.insert(question.type == "add" ? question.a.substr(question.a.find('|') + 1) : question.question);
      gameWord |= std::regex_match(question.question, std::regex("[a-z]{5,8}"));
    }
    EXPECT_EQ(words.size(), 15u) << learned.id;
    for (int i = 15; i < 20; ++i) EXPECT_TRUE(words.contains(learned.questions[i].question)) << learned.id;
    EXPECT_TRUE(gameWord || learned.id < 5011) << learned.id << " has no word for the games";
  }
}

TEST(QuestionsTest, EveryPictureExists) {
  ASSERT_TRUE(Assets::Open("build/content"));
  for (auto product : everyProduct) {
    for (const CurriculumConcept& learned : QuestionsOf(product))
      for (const CurriculumQuestion& question : learned.questions)
        for (const std::string& name : PicturesOf(question))
          EXPECT_TRUE(Assets::Has(Assets::Kind::Picture, name)) << question.place << ": " << name;
  }
}
