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

// Returns the number where the slider must be put. A line such as #0TO70 has places 1 to 11.
std::optional<double> SliderAnswer(const CurriculumQuestion& question) {
  static const std::regex line("^#([0-9]+)TO([0-9]+)");
  std::smatch ends;
  if (!std::regex_search(question.question, ends, line)) return {};
  const double from = std::stoi(ends[1]), to = std::stoi(ends[2]);
  return from + (to - from) * (std::stoi(question.b) - 1) / 10;
}

std::optional<double> GivenAnswer(const CurriculumQuestion& question) {
  if (question.type == "sliding") return SliderAnswer(question);
  if (question.type != "fraction") return AmountOf(question.a);
  size_t fraction = question.a.find(' ') + 1;  // 0 if there's no whole number
  return AmountOf(question.a.substr(0, fraction) + "{{" + question.a.substr(fraction) + "}}");
}

// Returns whether both sides are equal, for "7 × ? = 56" with the answer filled in, and for statements such as "3 + 4 =
// 7". Returns null for other questions.
std::optional<bool> Agrees(const CurriculumQuestion& question) {
  std::string shown = ShownText(question), ending = ". What number is missing?";
  if (shown.ends_with(ending)) shown.resize(shown.size() - ending.size());
  if (!shown.contains(" = ")) return {};
  if (size_t gap = shown.find('?'); gap != shown.npos) shown.replace(gap, 1, question.a);
  size_t equals = shown.find(" = ");
  auto left = AmountOf(shown.substr(0, equals)), right = AmountOf(shown.substr(equals + 3));
  return left && right ? std::optional(IsSameAmount(*left, *right)) : std::nullopt;
}

// Returns true if a sum belongs to a label such as "24", "< 5" or "> 5".
bool Fits(const std::string& sum, const std::string& label) {
  const double amount = *AmountOf(sum), limit = *AmountOf(label.substr(label.find_first_not_of("<> ")));
  if (label.starts_with('<')) return amount < limit;
  return label.starts_with('>') ? amount > limit : IsSameAmount(amount, limit);
}

// For "… = 24" and "… < 5 < …", returns true if all tiles to pop, link or sort there belong there, and no others do.
std::optional<bool> TilesAgree(const CurriculumQuestion& question) {
  const std::string shown = ShownText(question), equals = "… = ";
  if (!shown.starts_with("… ")) return {};
  auto allFit = [](const std::string& sums, char separator, const std::string& label) {
    return std::ranges::all_of(Pieces(sums, separator), [&](auto& sum) { return Fits(sum, label); });
  };
  if (question.type == "npop") {
    const std::string label = shown.substr(equals.size());
    return allFit(question.a, '|', label) &&
           std::ranges::none_of(Pieces(question.b, '|'), [&](auto& sum) { return Fits(sum, label); });
  }
  if (question.type != "linking" && question.type != "sorting") return {};
  return std::ranges::all_of(FilledFields(question), [&](const std::string& field) {
    const auto parts = Pieces(field, '|');
    return question.type == "linking" ? Fits(parts[0], parts[1]) : allFit(parts[1], ',', parts[0]);
  });
}

}  // namespace

TEST(QuestionsTest, SumsAreCorrect) {
  int checked = 0;
  for (auto product : {CurriculumProduct::Maths, CurriculumProduct::Tables}) {
    for (const CurriculumConcept& learned : QuestionsOf(product)) {
      for (const CurriculumQuestion& question : learned.questions) {
        std::string row = std::to_string(learned.id) + " " + question.question + " | " + question.a;
        if (auto agrees = Agrees(question)) {
          EXPECT_EQ(*agrees, question.a != "false") << row;
          ++checked;
        } else if (auto fits = TilesAgree(question)) {
          EXPECT_TRUE(*fits) << row;
          ++checked;
        } else if (auto expected = Expected(question); expected && question.type != "tf") {
          auto given = GivenAnswer(question);
          if (!given) continue;  // an answer such as "14 remainder 1"
          EXPECT_TRUE(IsSameAmount(*given, *expected)) << row << ", expected " << *expected;
          ++checked;
        }
      }
    }
  }
  EXPECT_GT(checked, 1800) << "the sums are no longer recognised";
}

TEST(QuestionsTest, EveryPictureExists) {
  for (auto product : everyProduct) {
    for (const CurriculumConcept& learned : QuestionsOf(product))
      for (const CurriculumQuestion& question : learned.questions)
        for (const std::string& name : PicturesOf(question))
          EXPECT_TRUE(Assets::Has(Assets::Kind::Picture, name)) << question.place << ": " << name;
  }
}
