#include "Samples.h"

#include <algorithm>

#include "ProductNames.h"
#include "QuestionLine.h"

namespace {

struct SampleRule {
  QuestionRule rule;
  std::vector<CurriculumProduct> products;
};

class SampleReader {
 public:
  void Read(const SourceLine& line) {
    const bool isNewFile = line.file != file;
    if (isNewFile) BeginFile(line.file);

    if (line.indented) ReadAddition(line);
    else if (line.text.starts_with("product: ")) BeginProducts(line.text.substr(9));
    else if (line.text.starts_with("hint: ")) hint = line.text.substr(6);
    else ReadRule(line);
  }

  std::vector<SampleRule> rules;

 private:
  void BeginFile(const std::string& next) {
    file = next;
    BeginProducts("");
  }

  void BeginProducts(const std::string& names) {
    products = ProductsNamed(names);
    hint.clear();
    hasRule = false;
  }

  void ReadRule(const SourceLine& line) {
    auto rule = ReadQuestionLine(line.text);
    if (!rule) line.Refuse(R"(expected "style CODE: question | a | b | c | d")");
    if (products.empty()) line.Refuse(R"(a line such as "product: maths english" must come first)");
    rule->hint = hint;
    rule->place = line.Place();
    rules.push_back({*rule, products});
    hasRule = true;
  }

  void ReadAddition(const SourceLine& line) {
    if (!hasRule) line.Refuse("an indented line must come below a question");
    ReadRuleAddition(rules.back().rule, line.text);
  }

  std::string file, hint;
  std::vector<CurriculumProduct> products;
  bool hasRule = false;
};

}  // namespace

SamplesByProduct ReadSamples(const SourceLines& lines) {
  SampleReader reader;
  ReadLines(lines, [&](const SourceLine& line) { reader.Read(line); });

  SamplesByProduct samples;
  std::map<CurriculumProduct, std::set<std::string>> made;
  Problems problems;
  for (const auto& [rule, products] : reader.rules) {
    problems.Try(rule.place, [&] {
      for (CurriculumProduct product : products)
        std::ranges::move(MakeQuestions(rule, {}, made[product]), std::back_inserter(samples[product]));
    });
  }
  problems.ThrowIfAny();
  return samples;
}
