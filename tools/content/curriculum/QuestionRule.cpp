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

std::vector<Clause> ReadClauses(const std::string& where, Names known) {
  static const std::regex binding("(each )?([a-z][a-z0-9/]*) = (.*)");
  std::vector<Clause> clauses;
  for (const std::string& text : SplitOutside(where, ',')) {
    std::smatch found;
    if (!std::regex_match(text, found, binding) || known.contains(found[2])) {
      clauses.push_back({false, {}, text});
      continue;
    }
    Clause clause{found[1].matched, SplitOutside(found[2].str(), '/'), found[3]};
    for (auto& name : clause.names) known[name] = ExactNumber(0);
    clauses.push_back(clause);
  }
  return clauses;
}

// All values that a clause allows: those in a list, or the numbers of a range.
struct Offers {
  std::vector<std::vector<Value>> listed;  // each has one value for each of the clause's names
  long long first = 0, step = 1;
  size_t count = 0;

  std::vector<Value> At(size_t place) const {
    if (!listed.empty()) return listed[place];
    return {ExactNumber(first + static_cast<long long>(place) * step)};
  }
};

Offers ListedOffers(const Clause& clause) {
  Offers offers;
  for (const std::string& item : SplitOutside(clause.text.substr(1, clause.text.size() - 2), ',')) {
    std::vector<Value> values;
    for (const std::string& part : SplitOutside(item, '/')) values.push_back(ItemValue(part));
    if (values.size() != clause.names.size())
      throw std::runtime_error("\"" + item + "\" has too many or too few parts");
    offers.listed.push_back(values);
  }
  offers.count = offers.listed.size();
  return offers;
}

Offers FindOffers(const Clause& clause, const Names& names) {
  if (clause.text.starts_with("[")) return ListedOffers(clause);
  size_t dots = clause.text.find("..");
  if (dots == std::string::npos) return {.listed = {{Evaluate(clause.text, names)}}, .count = 1};
  std::string end = clause.text.substr(dots + 2), step = "1";
  if (size_t by = end.find(" by "); by != std::string::npos) step = end.substr(by + 4), end.resize(by);
  Offers range{.first = EvaluateNumber(clause.text.substr(0, dots), names).top,
               .step = EvaluateNumber(step, names).top};
  long long last = EvaluateNumber(end, names).top;
  if (range.step < 1) throw std::runtime_error("a range must go up");
  if (last >= range.first) range.count = (last - range.first) / range.step + 1;
  return range;
}

void Bind(const Clause& clause, const std::vector<Value>& values, Names& names) {
  for (size_t i = 0; i < clause.names.size(); ++i) names[clause.names[i]] = values[i];
}

struct Draw {
  Names names;
  long long size = 0;  // sum of the chosen numbers, which roughly says how hard the question is
};

// Chooses a value for every name. An "each" clause takes its value number `position`, the others a random one. Returns
// null if a condition isn't met.
std::optional<Draw> DrawValues(const std::vector<Clause>& clauses, const Names& known, size_t position,
                               std::mt19937& random) {
  Draw draw{known};
  for (const Clause& clause : clauses) {
    if (clause.names.empty()) {
      if (EvaluateNumber(clause.text, draw.names) == ExactNumber(0)) return {};
      continue;
    }
    Offers offers = FindOffers(clause, draw.names);
    if (offers.count == 0) return {};
    auto chosen = offers.At(clause.each ? position : random() % offers.count);
    Bind(clause, chosen, draw.names);
    auto* number = std::get_if<ExactNumber>(&chosen[0]);
    if (number && offers.count > 1) draw.size += number->top / number->bottom;
  }
  return draw;
}

// Returns the value of an answer such as 0.5, {{1/2}} or "1 {{1/2}}", or null if it isn't a number.
std::optional<ExactNumber> Amount(const std::string& answer) {
  static const std::regex decimal("([0-9][0-9,]*)(?:\\.([0-9]+))?"),
      stacked("(?:([0-9]+) )?\\{\\{([0-9]+)/([0-9]+)\\}\\}");
  std::smatch found;
  if (std::regex_match(answer, found, decimal)) {
    std::string digits = found[1].str() + found[2].str();
    std::erase(digits, ',');
    long long bottom = 1;
    for (int i = 0; i < found[2].length(); ++i) bottom *= 10;
    return ExactNumber(std::stoll(digits), bottom);
  }
  if (!std::regex_match(answer, found, stacked)) return {};
  long long bottom = std::stoll(found[3]);
  return ExactNumber((found[1].matched ? std::stoll(found[1]) : 0) * bottom + std::stoll(found[2]), bottom);
}

bool MeansTheSame(const std::string& a, const std::string& b) {
  auto first = Amount(a), second = Amount(b);
  return a == b || (first && second && *first == *second);
}

// Returns the right answer and up to three different wrong ones. Wrong answers are only negative if there are other
// negative numbers, because children who haven't learned about them would rule them out straight away.
std::vector<std::string> ChooseOptions(const std::vector<std::string>& parts) {
  static const std::regex negative("−[0-9]");
  bool negativesKnown = std::regex_search(parts[0] + parts[1], negative);
  std::vector<std::string> options = {parts[1]};
  for (size_t i = 2; i < parts.size() && options.size() < 4; ++i) {
    bool taken = std::ranges::any_of(options, [&](auto& option) { return MeansTheSame(option, parts[i]); });
    if (!taken && (negativesKnown || !parts[i].starts_with("−"))) options.push_back(parts[i]);
  }
  size_t wanted = std::min<size_t>(3, parts.size() - 1);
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

CurriculumQuestion MakeQuestion(const QuestionRule& rule, const Names& names) {
  bool typed = rule.kind == "number" || rule.kind == "fraction" || !rule.styleCode.empty();
  std::vector<std::string> parts;
  for (size_t i = 0; i < rule.parts.size(); ++i) {
    parts.push_back(Fill(rule.parts[i], names, typed && i > 0 ? Commas::None : Commas::Thousands));
    static const std::regex commaInPicture(R"((#\w*_\d{1,3}),(?=\d{3}))");  // no picture is called "#coins_1,000"
    while (std::regex_search(parts[i], commaInPicture)) parts[i] = std::regex_replace(parts[i], commaInPicture, "$1");
  }
  CurriculumQuestion question{
      .hint = Fill(rule.hint, names, Commas::Thousands), .place = rule.place, .showsStory = rule.story};
  SetQuestion(question, parts[0], Fill(rule.say, names, Commas::Thousands));
  if (HasSoundMark(question.hint) || std::any_of(parts.begin() + 1, parts.end(), HasSoundMark))
    throw std::runtime_error("a sound can only be marked in the question and in its \"say:\"");
  if (!rule.styleCode.empty()) {
    question.type = rule.styleCode;
    SetAnswers(question, {parts.begin() + 1, parts.end()});
    return question;
  }
  if (rule.kind == "true" || rule.kind == "false") {
    question.type = "tf";
    question.a = rule.kind;
    return question;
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
  return question;
}

// With a style code, all fields count, because we don't know what they mean. Otherwise, wrong answers don't count.
std::string AnswerIdentity(const QuestionRule& rule, const CurriculumQuestion& question) {
  return rule.styleCode.empty() ? question.a : question.a + "\n" + question.b + "\n" + question.c + "\n" + question.d;
}

// Questions with the same identity are the same to a child. `say` counts, too, because "ink" and "insect" both begin
// with "i".
std::string Identity(const QuestionRule& rule, const CurriculumQuestion& question) {
  std::string identity = rule.styleCode + question.question + "|" + question.say + "|" + AnswerIdentity(rule, question);
  return rule.kind == "order" ? identity + "|" + question.b + "|" + question.c + "|" + question.d : identity;
}

// Not std::hash, because questions would then depend on the compiler.
uint32_t Fingerprint(const std::string& text) {
  uint32_t hash = 2166136261u;
  for (unsigned char letter : text) hash = (hash ^ letter) * 16777619u;
  return hash;
}

}  // namespace

std::vector<std::string> SplitOutside(std::string_view text, char separator) {
  std::vector<std::string> pieces;
  int depth = 0;
  bool quoted = false;
  size_t start = 0;
  for (size_t at = 0; at < text.size(); ++at) {
    char letter = text[at];
    if (letter == '"') quoted = !quoted;
    if (letter == '(' || letter == '[' || letter == '{') ++depth;
    if (letter == ')' || letter == ']' || letter == '}') --depth;
    if (letter != separator || depth > 0 || quoted) continue;
    pieces.push_back(Trimmed(text.substr(start, at - start)));
    start = at + 1;
  }
  if (!Trimmed(text).empty()) pieces.push_back(Trimmed(text.substr(start)));
  return pieces;
}

std::vector<CurriculumQuestion> MakeQuestions(const QuestionRule& rule, const Names& names,
                                              std::set<std::string>& made) {
  auto clauses = ReadClauses(rule.where, names);
  auto each = std::ranges::find(clauses, true, &Clause::each);
  size_t count = each == clauses.end() ? rule.count : FindOffers(*each, names).count;

  std::mt19937 random(Fingerprint(rule.parts[0] + rule.where));
  std::multimap<long long, CurriculumQuestion> questions;  // sorted by size
  std::set<std::string> answers;
  std::string problem = "too few values meet the conditions";
  for (int tries = 0; questions.size() < count && tries < 5000; ++tries) {
    try {
      auto draw = DrawValues(clauses, names, questions.size(), random);
      if (!draw) continue;
      CurriculumQuestion question = MakeQuestion(rule, draw->names);
      bool freshAnswer = answers.insert(AnswerIdentity(rule, question)).second;
      if (!freshAnswer && tries < 300 && question.type != "tf") continue;
      if (!made.insert(Identity(rule, question)).second) {
        if (clauses.empty()) throw std::runtime_error("this question appears twice in its concept");
        continue;
      }
      questions.emplace(each == clauses.end() ? draw->size : 0, question);
    } catch (const UnsuitableValues& unsuitable) {
      problem = unsuitable.what();
    }
  }
  if (questions.size() < count) {
    throw std::runtime_error("\"" + rule.parts[0] + "\" only makes " + std::to_string(questions.size()) +
                             " questions: " + problem);
  }
  std::vector<CurriculumQuestion> sorted;
  for (auto& [size, question] : questions) sorted.push_back(std::move(question));
  return sorted;
}

std::vector<Names> EveryValue(const std::string& text) {
  std::vector<Names> all = {{}};
  for (const Clause& clause : ReadClauses(text, {})) {
    std::vector<Names> longer;
    for (const Names& names : all) {
      Offers offers = FindOffers(clause, names);
      for (size_t i = 0; i < offers.count; ++i) Bind(clause, offers.At(i), longer.emplace_back(names));
    }
    all = longer;
  }
  return all;
}
