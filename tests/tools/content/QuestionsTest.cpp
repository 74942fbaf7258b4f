// Checks every question of all products, as their author would.
#include <gtest/gtest.h>

#include <fstream>
#include <regex>
#include <set>

#include "engine/assets/Catalogue.h"
#include "tools/content/checks/RowCheck.h"
#include "tools/content/curriculum/Curriculum.h"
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

// Questions in words that can be answered by calculating.
struct WordedSum {
  std::regex words;
  double (*answer)(double, double);
};

// Returns the answer to a sum such as "Look. 3 + 4 =" or "What is half of 8?", or null for other questions.
std::optional<double> CalculateAnswer(const CurriculumQuestion& question) {
  static const WordedSum sums[] = {
      {std::regex("^What is ([0-9.]+)% of ([0-9,]+)\\?"), [](double a, double b) { return a * b / 100; }},
      {std::regex("^What is half of ([0-9]+)()\\?"), [](double a, double) { return a / 2; }},
      {std::regex("^What is (\\{\\{[0-9]+/[0-9]+\\}\\}) of ([0-9]+)\\?"), [](double a, double b) { return a * b; }},
      {std::regex("^What is ([0-9]+) multiplied by ([0-9]+)\\?"), [](double a, double b) { return a * b; }},
      {std::regex("^Round ([0-9,]+) to the nearest ([0-9,]+)\\."),
       [](double a, double b) { return std::floor(a / b + 0.5) * b; }},
      {std::regex("^#count_[a-z]+_([0-9]+)() How many .* are there"), [](double a, double) { return a; }}};
  const std::string text = ShownText(question);
  if (text.ends_with(" =")) {
    const size_t endOfSentence = text.find(". ");
    const size_t start = endOfSentence == text.npos ? 0 : endOfSentence + 2;
    const size_t end = text.size() - 2;
    return AmountOf(text.substr(start, end - start));
  }

  for (const auto& [words, answer] : sums) {
    std::smatch groups;
    const bool matches = std::regex_search(question.question, groups, words);
    if (matches) return answer(*AmountOf(groups[1]), AmountOf(groups[2]).value_or(0));
  }
  return {};
}

// Returns the number where the slider must be put. A line such as #0TO70 has places 1 to 11.
std::optional<double> SliderAnswer(const CurriculumQuestion& question) {
  static const std::regex line("^#([0-9]+)TO([0-9]+)");
  std::smatch ends;
  const bool hasLine = std::regex_search(question.question, ends, line);
  if (!hasLine) return {};

  const double from = std::stoi(ends[1]);
  const double to = std::stoi(ends[2]);
  const int place = std::stoi(question.b);
  return from + (to - from) * (place - 1) / 10;
}

// Returns the answer that the question's author has given, or null for one such as "14 remainder 1".
std::optional<double> GivenAnswer(const CurriculumQuestion& question) {
  if (question.type == "sliding") return SliderAnswer(question);
  if (question.type != "fraction") return AmountOf(question.a);

  const size_t startOfFraction = question.a.find(' ') + 1;  // 0 if there's no whole number
  const std::string wholeNumber = question.a.substr(0, startOfFraction);
  const std::string fraction = question.a.substr(startOfFraction);
  return AmountOf(wholeNumber + "{{" + fraction + "}}");
}

// Returns true if both sides are equal, for "7 × ? = 56" with the answer filled in, and for statements such as "3 + 4 =
// 7". Returns null for other questions.
std::optional<bool> AreSidesEqual(const CurriculumQuestion& question) {
  std::string equation = ShownText(question);
  const std::string ending = ". What number is missing?";
  if (equation.ends_with(ending)) equation.resize(equation.size() - ending.size());
  if (!equation.contains(" = ")) return {};

  const size_t gap = equation.find('?');
  if (gap != equation.npos) equation.replace(gap, 1, question.a);
  const size_t equals = equation.find(" = ");
  const std::optional<double> left = AmountOf(equation.substr(0, equals));
  const std::optional<double> right = AmountOf(equation.substr(equals + 3));
  if (!left || !right) return {};
  return IsSameAmount(*left, *right);
}

// Returns true if a sum belongs to a label such as "24", "< 5" or "> 5".
bool Fits(const std::string& sum, const std::string& label) {
  const double amount = *AmountOf(sum);
  const double limit = *AmountOf(label.substr(label.find_first_not_of("<> ")));
  if (label.starts_with('<')) return amount < limit;
  if (label.starts_with('>')) return amount > limit;
  return IsSameAmount(amount, limit);
}

// For "… = 24" and "… < 5 < …", returns true if all tiles to pop, link or sort there belong there, and no others do.
std::optional<bool> AreTilesRight(const CurriculumQuestion& question) {
  const std::string text = ShownText(question);
  if (!text.starts_with("… ")) return {};

  auto allFit = [](const std::vector<std::string>& sums, const std::string& label) {
    return std::ranges::all_of(sums, [&](const std::string& sum) { return Fits(sum, label); });
  };
  if (question.type == "npop") {
    const std::string label = text.substr(std::string("… = ").size());
    const bool hasWrongTileThatFits =
        std::ranges::any_of(Pieces(question.b, '|'), [&](const std::string& sum) { return Fits(sum, label); });
    return allFit(Pieces(question.a, '|'), label) && !hasWrongTileThatFits;
  }
  if (question.type == "linking") {
    return std::ranges::all_of(FilledFields(question), [](const std::string& field) {
      const auto sumAndLabel = Pieces(field, '|');
      return Fits(sumAndLabel[0], sumAndLabel[1]);
    });
  }
  if (question.type == "sorting") {
    return std::ranges::all_of(FilledFields(question), [&](const std::string& field) {
      const auto labelAndSums = Pieces(field, '|');
      return allFit(Pieces(labelAndSums[1], ','), labelAndSums[0]);
    });
  }
  return {};
}

// Returns true if the author's answer is right, or null if the question has no sum that can be checked.
std::optional<bool> IsAnswerRight(const CurriculumQuestion& question) {
  const std::optional<bool> areSidesEqual = AreSidesEqual(question);
  const bool isFalseStatement = question.a == "false";
  if (areSidesEqual) return *areSidesEqual != isFalseStatement;

  const std::optional<bool> areTilesRight = AreTilesRight(question);
  if (areTilesRight) return areTilesRight;

  const std::optional<double> calculated = CalculateAnswer(question);
  if (!calculated || question.type == "tf") return {};
  const std::optional<double> given = GivenAnswer(question);
  if (!given) return {};
  return IsSameAmount(*given, *calculated);
}

}  // namespace

TEST(QuestionsTest, SumsAreCorrect) {
  int checkedCount = 0;
  for (auto product : {CurriculumProduct::Maths, CurriculumProduct::Tables}) {
    for (const CurriculumConcept& topic : QuestionsOf(product)) {
      for (const CurriculumQuestion& question : topic.questions) {
        SCOPED_TRACE(std::to_string(topic.id) + " " + question.question + " | " + question.a);
        const std::optional<bool> isRight = IsAnswerRight(question);
        if (!isRight) continue;
        EXPECT_TRUE(*isRight) << "calculated: " << testing::PrintToString(CalculateAnswer(question));
        ++checkedCount;
      }
    }
  }
  EXPECT_GT(checkedCount, 1800) << "the sums are no longer recognised";
}

TEST(QuestionsTest, EveryPictureExists) {
  for (auto product : everyProduct) {
    for (const CurriculumConcept& topic : QuestionsOf(product))
      for (const CurriculumQuestion& question : topic.questions)
        for (const std::string& name : PicturesOf(question))
          EXPECT_TRUE(Assets::Has(Assets::Kind::Picture, name)) << question.place << ": " << name;
  }
}
