// Plays author: goes through every question that the products ask.
#include <gtest/gtest.h>

#include <fstream>
#include <regex>
#include <set>

#include "Arithmetic.h"
#include "engine/assets/Catalogue.h"
#include "tools/content/Curriculum.h"
#include "tools/content/QuestionPictures.h"

namespace {

const std::vector<CurriculumConcept>& QuestionsOf(CurriculumProduct product) {
  static std::map<CurriculumProduct, std::vector<CurriculumConcept>> all;
  auto& concepts = all[product];
  if (concepts.empty()) concepts = ReadCurriculum("content/questions", product);
  return concepts;
}

constexpr CurriculumProduct everyProduct[] = {CurriculumProduct::Maths, CurriculumProduct::English,
                                              CurriculumProduct::Tables, CurriculumProduct::Spelling};

std::vector<std::string> Pieces(const std::string& text, char separator) {
  std::vector<std::string> pieces;
  std::istringstream stream(text);
  for (std::string piece; std::getline(stream, piece, separator);) pieces.push_back(piece);
  return pieces;
}

std::vector<std::string> Answers(const CurriculumQuestion& question) {
  std::vector<std::string> answers;
  for (auto* field : {&question.a, &question.b, &question.c, &question.d}) {
    if (!field->empty()) answers.push_back(*field);
  }
  return answers;
}

// What the child reads beside the picture.
std::string Shown(const CurriculumQuestion& question) {
  return question.question.starts_with("#") ? question.question.substr(question.question.find(' ') + 1)
                                            : question.question;
}

std::optional<double> Amount(std::string text) {
  for (std::string unit : {"%", "°", " cm", " cm²"}) {
    if (text.ends_with(unit)) text.resize(text.size() - unit.size());
  }
  return ArithmeticReader::Read(text);
}

bool Same(double a, double b) { return std::abs(a - b) < 1e-9; }

bool IsTyped(const std::string& word) {
  auto hasKey = [](unsigned char letter) { return std::isalpha(letter) || letter == '\'' || letter == '-'; };
  return !word.empty() && word.size() <= 15 && std::ranges::all_of(word, hasKey);
}

std::string MultipleChoiceProblem(const CurriculumQuestion& question) {
  auto answers = Answers(question);
  if (answers.size() < 2) return "too few options";
  auto right = Amount(answers[0]);
  for (size_t i = 0; i < answers.size(); ++i) {
    if (answers[i].contains('|')) return "a bar in an option";
    for (size_t j = 0; j < i; ++j) {
      if (answers[i] == answers[j]) return "equal options";
    }
    auto wrong = i > 0 ? Amount(answers[i]) : std::nullopt;
    if (right && wrong && Same(*right, *wrong)) return "a wrong option with the right value";
  }
  return "";
}

std::string OrderingProblem(const CurriculumQuestion& question) {
  auto answers = Answers(question);
  if (answers.size() < 2) return "too few tiles";
  if (std::set(answers.begin(), answers.end()).size() != answers.size()) return "equal tiles";
  bool falling = question.question.contains("biggest");
  for (size_t i = 1; i < answers.size(); ++i) {
    auto before = Amount(answers[i - 1]), after = Amount(answers[i]);
    bool sameUnit = answers[i].back() == answers[i - 1].back() ||
                    (std::isdigit(answers[i].back()) && std::isdigit(answers[i - 1].back()));
    if (before && after && sameUnit && (falling ? *before <= *after : *before >= *after)) return "wrong order";
  }
  return "";
}

std::string TypedAnswerProblem(const CurriculumQuestion& question) {
  auto answers = Pieces(question.a, '|');
  bool typed = !answers.empty() && std::ranges::all_of(answers, IsTyped);
  return typed ? "" : "cannot be typed";
}

// A word heard alone must not have a twin that sounds the same.
std::string SpokenWordProblem(const CurriculumQuestion& question) {
  static const std::set<std::string> twins = {
      "be",      "bee",       "sun",       "son",      "no",       "know",       "red",        "read",   "blue",
      "blew",    "to",        "too",       "two",      "for",      "four",       "here",       "hear",   "there",
      "their",   "see",       "sea",       "week",     "weak",     "meat",       "meet",       "feet",   "feat",
      "tail",    "tale",      "wait",      "weight",   "mail",     "male",       "sail",       "sale",   "pain",
      "pane",    "rain",      "reign",     "right",    "write",    "night",      "knight",     "new",    "knew",
      "knot",    "not",       "nose",      "knows",    "made",     "maid",       "hole",       "whole",  "bare",
      "bear",    "hair",      "hare",      "pair",     "pear",     "stair",      "stare",      "flour",  "flower",
      "one",     "won",       "by",        "buy",      "bye",      "eye",        "road",       "rode",   "sell",
      "cell",    "scent",     "sent",      "cent",     "scene",    "seen",       "piece",      "peace",  "plain",
      "plane",   "mist",      "missed",    "past",     "passed",   "aloud",      "allowed",    "guest",  "guessed",
      "weather", "whether",   "whose",     "who's",    "break",    "brake",      "berry",      "bury",   "grown",
      "groan",   "main",      "heard",     "herd",     "heel",     "heal",       "him",        "hymn",   "in",
      "inn",     "but",       "butt",      "jam",      "jamb",     "rap",        "wrap",       "wring",  "ring",
      "board",   "principal", "principle", "practice", "practise", "stationery", "stationary", "queue",  "cue",
      "threw",   "through",   "dough",     "doe",      "sleigh",   "slay",       "symbol",     "cymbal", "muscle",
      "mussel",  "profit",    "prophet",   "bough",    "bow",      "which",      "witch",      "wear",   "where",
      "ware",    "hour",      "our",       "steal",    "steel",    "tire",       "tyre",       "time",   "thyme",
      "lone",    "loan"};
  return twins.contains(question.question) && question.d.empty() ? "sounds like another word; it needs a sentence" : "";
}

std::string SpellingProblem(const CurriculumQuestion& question) {
  const std::string& word = question.question;
  if (!question.b.empty()) return "text in b replaces the prompt";
  if (question.type == "add") {
    static const std::regex change("(apos|ed|er|est|ing|pl)\\|([A-Za-z']+)");
    std::smatch found;
    return std::regex_match(question.a, found, change) && found[2] != word ? "" : "no new word";
  }
  if (!IsTyped(word)) return "cannot be typed";
  if (question.type == "mc" || question.type == "mcpw") {
    auto options = Pieces(question.a, '|');
    bool different = std::set(options.begin(), options.end()).size() == options.size();
    return options.size() >= 3 && options[0] == "mis" && different && std::ranges::count(options, word) == 0
               ? ""
               : "wrong spellings";
  }
  if (!question.a.empty()) return "text in a";
  if (question.type != "typete") return question.d.empty() ? "" : "a sentence for a word that is shown";
  size_t first = question.d.find(word);
  if (!question.d.empty() && (first == std::string::npos || question.d.find(word, first + 1) != std::string::npos)) {
    return "the sentence must hold the word once";
  }
  return SpokenWordProblem(question);
}

// Empty when the question's style can play it as the author meant it.
std::string Problem(CurriculumProduct product, const CurriculumQuestion& question) {
  static const std::map<CurriculumProduct, std::set<std::string>> types = {
      {CurriculumProduct::Maths, {"multiplechoice", "tf", "ordering", "eqn", "fraction"}},
      {CurriculumProduct::English, {"multiplechoice", "tf", "ordering", "typete"}},
      {CurriculumProduct::Tables, {"multiplechoice", "tf", "ordering", "eqn"}},
      {CurriculumProduct::Spelling, {"type", "typete", "lcwc", "anat", "anatwe", "add", "mc", "mcpw"}}};
  if (!types.at(product).contains(question.type)) return "cannot be played in this product";
  std::string shown = Shown(question);
  if (shown.empty() || shown.size() > 150) return "too short or too long";
  if ((shown + question.hint).find_first_of("#@^|") != std::string::npos || shown.contains("§"))
    return "a mark that styles read";
  if (question.hint.size() > 120) return "a long hint";
  if (product == CurriculumProduct::Spelling) return SpellingProblem(question);
  if (question.type == "multiplechoice") return MultipleChoiceProblem(question);
  if (question.type == "ordering") return OrderingProblem(question);
  if (question.type == "typete") return TypedAnswerProblem(question);
  static const std::map<std::string, std::regex> forms = {
      {"tf", std::regex("true|false")},
      {"eqn", std::regex("(?=.{1,5}$)[0-9]+(\\.[0-9]+)?")},
      {"fraction", std::regex("([1-9][0-9]* )?[1-9][0-9]*/[1-9][0-9]*")}};
  return std::regex_match(question.a, forms.at(question.type)) ? "" : "an answer that cannot be given";
}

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
  std::string shown = Shown(question);
  if (shown.ends_with(" =")) {
    size_t sentence = shown.find(". ");
    return Amount(shown.substr(0, shown.size() - 2).substr(sentence == shown.npos ? 0 : sentence + 2));
  }
  for (auto& [words, answer] : sums) {
    std::smatch found;
    if (std::regex_search(question.question, found, words))
      return answer(*Amount(found[1]), Amount(found[2]).value_or(0));
  }
  return {};
}

std::optional<double> GivenAnswer(const CurriculumQuestion& question) {
  if (question.type != "fraction") return Amount(question.a);
  size_t fraction = question.a.find(' ') + 1;  // 0 without a whole number
  return Amount(question.a.substr(0, fraction) + "{{" + question.a.substr(fraction) + "}}");
}

// "7 × ? = 56" with the answer put in, and statements such as "3 + 4 = 7": whether both sides agree.
std::optional<bool> Agrees(const CurriculumQuestion& question) {
  std::string shown = Shown(question), ending = ". What number is missing?";
  if (shown.ends_with(ending)) shown.resize(shown.size() - ending.size());
  if (!shown.contains(" = ")) return {};
  if (size_t gap = shown.find('?'); gap != shown.npos) shown.replace(gap, 1, question.a);
  size_t equals = shown.find(" = ");
  auto left = Amount(shown.substr(0, equals)), right = Amount(shown.substr(equals + 3));
  return left && right ? std::optional(Same(*left, *right)) : std::nullopt;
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
        EXPECT_EQ(Problem(product, question), "") << row;
        std::string identity = question.question + "|" + question.a + "|" + question.b;
        if (product == CurriculumProduct::Spelling) identity += question.type;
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
          EXPECT_TRUE(Same(*given, *expected)) << row << ", expected " << *expected;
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
      EXPECT_TRUE(question.type != "multiplechoice" || Answers(question).size() >= 3) << learned.id;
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
    for (const std::string& name : PictureNames(QuestionsOf(product))) EXPECT_TRUE(Assets::Has(name)) << name;
  }
}
