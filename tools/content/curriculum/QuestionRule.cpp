#include "QuestionRule.h"

#include <algorithm>
#include <cstdint>
#include <optional>
#include <regex>

#include "tools/content/SoundMarks.h"

namespace {

// A clause such as "a = 2..9", "price = [10, 20]" or "t = a*b", or a condition such as "a < b".
struct Clause {
  bool each = false;
  std::vector<std::string> names;  // empty for a condition
  std::string text;
};

Value ItemValue(const std::string& item) {
  static const std::regex number("0|[1-9][0-9]*");
  if (std::regex_match(item, number)) return ExactNumber(std::stoll(item));
  return item;
}

// In "a = 1..3, b = 1..3, t = a*b, t = 6", the last clause is a condition, because t already has a value.
std::vector<Clause> ReadClauses(const std::string& where, Names known) {
  static const std::regex binding("(each )?([a-z][a-z0-9/]*) = (.*)");
  std::vector<Clause> clauses;
  for (const std::string& text : SplitOutsideBrackets(where, ',')) {
    std::smatch found;
    const bool isCondition = !std::regex_match(text, found, binding) || known.contains(found[2]);
    if (isCondition) {
      clauses.push_back({.text = text});
      continue;
    }
    const Clause clause = {
        .each = found[1].matched, .names = SplitOutsideBrackets(found[2].str(), '/'), .text = found[3]};
    for (const std::string& name : clause.names) known[name] = ExactNumber(0);
    clauses.push_back(clause);
  }
  return clauses;
}

// All values that a clause allows: those in a list, or the numbers of a range.
struct Offers {
  std::vector<std::vector<Value>> listed;  // each has one value for each of the clause's names
  long long first = 0, step = 1;
  size_t count = 0;

  std::vector<Value> At(size_t index) const {
    if (!listed.empty()) return listed[index];
    return {ExactNumber(first + static_cast<long long>(index) * step)};
  }
};

Offers ListedOffers(const Clause& clause) {
  const std::string insideBrackets = clause.text.substr(1, clause.text.size() - 2);
  Offers offers;
  for (const std::string& item : SplitOutsideBrackets(insideBrackets, ',')) {
    std::vector<Value> values;
    for (const std::string& part : SplitOutsideBrackets(item, '/')) values.push_back(ItemValue(part));
    if (values.size() != clause.names.size())
      throw std::runtime_error("\"" + item + "\" has too many or too few parts");
    offers.listed.push_back(values);
  }
  offers.count = offers.listed.size();
  return offers;
}

// Reads a range such as "2..9" or "10..50 by 10".
Offers RangeOffers(const std::string& text, const Names& names) {
  static const std::regex form(R"((.*?)\.\.(.*?)(?: by (.*))?)");
  std::smatch found;
  std::regex_match(text, found, form);
  const std::string first = found[1];
  const std::string last = found[2];
  const std::string step = found[3].matched ? found[3].str() : "1";

  Offers range;
  range.first = EvaluateWholeNumber(first, names);
  range.step = EvaluateWholeNumber(step, names);
  const long long lastNumber = EvaluateWholeNumber(last, names);
  if (range.step < 1) throw std::runtime_error("a range must go up");
  if (lastNumber >= range.first) range.count = (lastNumber - range.first) / range.step + 1;
  return range;
}

Offers FindOffers(const Clause& clause, const Names& names) {
  if (clause.text.starts_with("[")) return ListedOffers(clause);
  if (clause.text.contains("..")) return RangeOffers(clause.text, names);
  return {.listed = {{Evaluate(clause.text, names)}}, .count = 1};
}

void Bind(const Clause& clause, const std::vector<Value>& values, Names& names) {
  for (size_t i = 0; i < clause.names.size(); ++i) names[clause.names[i]] = values[i];
}

struct Draw {
  Names names;
  long long difficulty = 0;  // roughly, as the sum of all random numbers
};

// Chooses a value for every name. An "each" clause takes its value number `position`, the others a random one. Returns
// null if a condition isn't met.
std::optional<Draw> DrawValues(const std::vector<Clause>& clauses, const Names& known, size_t position,
                               std::mt19937& random) {
  Draw draw{known};
  for (const Clause& clause : clauses) {
    const bool isCondition = clause.names.empty();
    if (isCondition) {
      const bool isMet = EvaluateNumber(clause.text, draw.names) != ExactNumber(0);
      if (!isMet) return {};
      continue;
    }

    const Offers offers = FindOffers(clause, draw.names);
    if (offers.count == 0) return {};
    const size_t index = clause.each ? position : random() % offers.count;
    const std::vector<Value> chosen = offers.At(index);
    Bind(clause, chosen, draw.names);

    const bool isCalculated = offers.count == 1;  // as in "t = a*b"
    auto* number = std::get_if<ExactNumber>(&chosen[0]);
    if (number && !isCalculated) draw.difficulty += number->top / number->bottom;  // larger numbers are harder
  }
  return draw;
}

// Returns the value of an answer such as 0.5, {{1/2}} or "1 {{1/2}}", or null if it isn't a number. Unlike AmountOf,
// this doesn't work out sums, because "Which one is not 12?" can offer both 3 × 4 and 2 × 6.
std::optional<ExactNumber> NumberIn(const std::string& answer) {
  static const std::regex decimal("([0-9][0-9,]*)(?:\\.([0-9]+))?");
  static const std::regex stacked("(?:([0-9]+) )?\\{\\{([0-9]+)/([0-9]+)\\}\\}");
  std::smatch found;
  if (std::regex_match(answer, found, decimal)) {
    std::string digits = found[1].str() + found[2].str();
    std::erase(digits, ',');
    long long bottom = 1;
    for (int i = 0; i < found[2].length(); ++i) bottom *= 10;
    return ExactNumber(std::stoll(digits), bottom);
  }
  if (std::regex_match(answer, found, stacked)) {
    const long long whole = found[1].matched ? std::stoll(found[1]) : 0;
    const long long top = std::stoll(found[2]);
    const long long bottom = std::stoll(found[3]);
    return ExactNumber(whole * bottom + top, bottom);
  }
  return {};
}

bool MeansTheSame(const std::string& a, const std::string& b) {
  if (a == b) return true;
  const auto first = NumberIn(a);
  const auto second = NumberIn(b);
  return first && second && *first == *second;
}

// Returns the right answer and up to three different wrong ones. Wrong answers are only negative if there are other
// negative numbers, because children who haven't learned about them would rule them out straight away.
std::vector<std::string> ChooseOptions(const std::vector<std::string>& parts) {
  static const std::regex negative("−[0-9]");
  const std::string& question = parts[0];
  const std::string& rightAnswer = parts[1];
  const bool negativesKnown = std::regex_search(question + rightAnswer, negative);

  constexpr size_t maxOptions = 4;
  std::vector<std::string> options = {rightAnswer};
  for (size_t i = 2; i < parts.size() && options.size() < maxOptions; ++i) {
    const bool isTaken = std::ranges::any_of(options, [&](auto& option) { return MeansTheSame(option, parts[i]); });
    const bool isAllowed = negativesKnown || !parts[i].starts_with("−");
    if (!isTaken && isAllowed) options.push_back(parts[i]);
  }

  const size_t wanted = std::min<size_t>(3, parts.size() - 1);
  if (options.size() < wanted) throw UnsuitableValues("too few different answers");
  return options;
}

std::vector<std::string> OrderedValues(const std::vector<std::string>& parts) {
  std::vector<std::string> values(parts.begin() + 1, parts.end());
  if (std::set<std::string>(values.begin(), values.end()).size() != values.size())
    throw UnsuitableValues("two tiles are the same");
  return values;
}

// Children can only type five characters, and no minus.
std::string TypedNumber(const std::string& answer) {
  if (answer.size() > 5 || answer.starts_with("−")) throw UnsuitableValues("the answer can't be typed");
  return answer;
}

void SetAnswers(CurriculumQuestion& question, const std::vector<std::string>& answers) {
  std::string* fields[] = {&question.a, &question.b, &question.c, &question.d};
  if (answers.size() > 4) throw std::runtime_error("more than four answers");
  for (size_t i = 0; i < answers.size(); ++i) *fields[i] = answers[i];
}

// A marked sound is shown as its letters, but the voice needs the mark, so the spoken text is stored separately.
void SetQuestion(CurriculumQuestion& question, const std::string& written, const std::string& say) {
  question.question = ReplaceSoundMarks(written, "\"$1\"");
  question.say = say.empty() && HasSoundMark(written) ? written : say;
  ReplaceSoundMarks(question.say, "");  // throws if a sound is unknown
}

// No picture is called "#coins_1,000".
std::string WithoutCommasInPictures(std::string text) {
  static const std::regex commaInPicture(R"((#\w*_\d{1,3}),(?=\d{3}))");
  while (std::regex_search(text, commaInPicture)) text = std::regex_replace(text, commaInPicture, "$1");
  return text;
}

// Returns the question, then the answers, with their values filled in.
std::vector<std::string> FilledParts(const QuestionRule& rule, const Names& names) {
  const bool isTyped = rule.kind == "number" || rule.kind == "fraction";
  const bool isForStyle = !rule.styleCode.empty();  // then the style reads the numbers in its fields
  const Commas commasInAnswers = isTyped || isForStyle ? Commas::None : Commas::Thousands;
  std::vector<std::string> parts;
  for (const std::string& part : rule.parts) {
    const bool isQuestion = parts.empty();
    const Commas commas = isQuestion ? Commas::Thousands : commasInAnswers;
    parts.push_back(WithoutCommasInPictures(Fill(part, names, commas)));
  }
  return parts;
}

void SetTypeAndAnswers(CurriculumQuestion& question, const QuestionRule& rule, const std::vector<std::string>& parts) {
  if (!rule.styleCode.empty()) {
    question.type = rule.styleCode;
    SetAnswers(question, {parts.begin() + 1, parts.end()});
    return;
  }
  if (rule.kind == "true" || rule.kind == "false") {
    question.type = "tf";
    question.a = rule.kind;
    return;
  }

  if (parts.size() < 2) throw std::runtime_error("the answer is missing");
  if (rule.kind == "number") {
    question.type = "eqn";
    question.a = TypedNumber(parts[1]);
  } else if (rule.kind == "choice") {
    question.type = "multiplechoice";
    SetAnswers(question, ChooseOptions(parts));
  } else if (rule.kind == "order") {
    question.type = "ordering";
    SetAnswers(question, OrderedValues(parts));
  } else if (rule.kind == "fraction") {
    question.type = "fraction";
    SetAnswers(question, {parts.begin() + 1, parts.end()});
  } else if (rule.kind == "write") {
    question.type = "typete";
    question.a = std::regex_replace(parts[1], std::regex(" or "), "|");
  } else {
    throw std::runtime_error("there is no kind of question called \"" + rule.kind + "\"");
  }
}

CurriculumQuestion MakeQuestion(const QuestionRule& rule, const Names& names) {
  const std::vector<std::string> parts = FilledParts(rule, names);
  CurriculumQuestion question;
  question.hint = Fill(rule.hint, names, Commas::Thousands);
  question.place = rule.place;
  question.showsStory = rule.story;
  SetQuestion(question, parts[0], Fill(rule.say, names, Commas::Thousands));
  if (HasSoundMark(question.hint) || std::any_of(parts.begin() + 1, parts.end(), HasSoundMark))
    throw std::runtime_error("a sound can only be marked in the question and in its \"say:\"");
  SetTypeAndAnswers(question, rule, parts);
  return question;
}

// With a style code, all fields count, because we don't know what they mean. Otherwise, wrong answers don't count.
std::string AnswerIdentity(const QuestionRule& rule, const CurriculumQuestion& question) {
  if (rule.styleCode.empty()) return question.a;
  return question.a + "\n" + question.b + "\n" + question.c + "\n" + question.d;
}

// Questions with the same identity are the same to a child. `say` counts, too, because "ink" and "insect" both begin
// with "i".
std::string Identity(const QuestionRule& rule, const CurriculumQuestion& question) {
  std::string identity = rule.styleCode + question.question + "|" + question.say + "|" + AnswerIdentity(rule, question);
  if (rule.kind == "order") identity += "|" + question.b + "|" + question.c + "|" + question.d;
  return identity;
}

// FNV-1a with 32 bits. With std::hash, questions would depend on the compiler.
uint32_t Fingerprint(const std::string& text) {
  constexpr uint32_t start = 2166136261u;
  constexpr uint32_t prime = 16777619u;
  uint32_t hash = start;
  for (unsigned char letter : text) hash = (hash ^ letter) * prime;
  return hash;
}

// Recognises questions that a child would take for a repetition.
class RepetitionFilter {
 public:
  // `made` has all questions of the concept so far.
  RepetitionFilter(const QuestionRule& rule, std::set<std::string>& made) : rule(rule), made(made) {}

  // Returns false for a repetition. Remembers other questions in `made`. Every answer should be new, but a rule may not
  // have that many, so after many tries, the same answers can come again.
  bool Accept(const CurriculumQuestion& question, int tries) {
    constexpr int triesForNewAnswers = 300;
    const bool isNewAnswer = answers.insert(AnswerIdentity(rule, question)).second;
    const bool mustBeNewAnswer = tries < triesForNewAnswers && question.type != "tf";
    if (mustBeNewAnswer && !isNewAnswer) return false;

    const bool isNewQuestion = made.insert(Identity(rule, question)).second;
    const bool isAlwaysTheSame = rule.where.empty();
    if (!isNewQuestion && isAlwaysTheSame) throw std::runtime_error("this question appears twice in its concept");
    return isNewQuestion;
  }

 private:
  const QuestionRule& rule;
  std::set<std::string>& made;
  std::set<std::string> answers;
};

}  // namespace

std::vector<std::string> SplitOutsideBrackets(std::string_view text, char separator) {
  std::vector<std::string> pieces;
  int depth = 0;
  bool quoted = false;
  size_t start = 0;
  for (size_t index = 0; index < text.size(); ++index) {
    const char letter = text[index];
    if (letter == '"') quoted = !quoted;
    if (letter == '(' || letter == '[' || letter == '{') ++depth;
    if (letter == ')' || letter == ']' || letter == '}') --depth;
    if (letter != separator || depth > 0 || quoted) continue;
    pieces.push_back(Trimmed(text.substr(start, index - start)));
    start = index + 1;
  }
  if (!Trimmed(text).empty()) pieces.push_back(Trimmed(text.substr(start)));
  return pieces;
}

std::vector<CurriculumQuestion> MakeQuestions(const QuestionRule& rule, const Names& names,
                                              std::set<std::string>& made) {
  constexpr int maxTries = 5000;
  const auto clauses = ReadClauses(rule.where, names);
  const auto each = std::ranges::find(clauses, true, &Clause::each);
  const bool hasEach = each != clauses.end();
  const size_t count = hasEach ? FindOffers(*each, names).count : rule.count;

  std::mt19937 random(Fingerprint(rule.parts[0] + rule.where));
  RepetitionFilter filter(rule, made);
  std::multimap<long long, CurriculumQuestion> questions;  // by difficulty, so that the easy ones come first
  std::string problem = "too few values meet the conditions";
  for (int tries = 0; questions.size() < count && tries < maxTries; ++tries) {
    try {
      const size_t position = questions.size();
      const auto draw = DrawValues(clauses, names, position, random);
      if (!draw) continue;

      const CurriculumQuestion question = MakeQuestion(rule, draw->names);
      const bool isNew = filter.Accept(question, tries);
      const long long difficulty = hasEach ? 0 : draw->difficulty;  // "each" questions keep the order of their values
      if (isNew) questions.emplace(difficulty, question);
    } catch (const UnsuitableValues& unsuitable) {
      problem = unsuitable.what();
    }
  }
  if (questions.size() < count) {
    throw std::runtime_error("\"" + rule.parts[0] + "\" only makes " + std::to_string(questions.size()) +
                             " questions: " + problem);
  }

  std::vector<CurriculumQuestion> sorted;
  for (auto& [difficulty, question] : questions) sorted.push_back(std::move(question));
  return sorted;
}

std::vector<Names> EveryValue(const std::string& text) {
  std::vector<Names> all = {{}};
  for (const Clause& clause : ReadClauses(text, {})) {
    std::vector<Names> longer;
    for (const Names& names : all) {
      const Offers offers = FindOffers(clause, names);
      for (size_t i = 0; i < offers.count; ++i) {
        longer.push_back(names);
        Bind(clause, offers.At(i), longer.back());
      }
    }
    all = longer;
  }
  return all;
}
