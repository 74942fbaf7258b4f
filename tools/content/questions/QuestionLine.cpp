#include "QuestionLine.h"

#include <regex>

#include "tools/content/checks/RowText.h"

// In short forms, every bar is a separator.
static std::vector<std::string> ShortFormParts(const std::string& text) {
  std::vector<std::string> parts = Pieces(text, '|');
  for (std::string& part : parts) part = Trimmed(part);
  return parts;
}

std::optional<QuestionRule> ReadQuestionLine(const std::string& line) {
  static const std::regex question("(?:(placement) |x([0-9]+) )?(?:style ([a-z/]+)|([a-z]+)): (.+)");
  static const std::regex withStory("((?:placement |x[0-9]+ )?)story (.+)");
  std::smatch found;
  if (std::regex_match(line, found, withStory)) {
    std::optional<QuestionRule> rule = ReadQuestionLine(found[1].str() + found[2].str());
    if (rule) rule->story = true;
    return rule;
  }

  if (!std::regex_match(line, found, question)) return {};
  const bool isStyle = found[3].matched;
  QuestionRule rule;
  rule.placement = found[1].matched;
  rule.count = found[2].matched ? std::stoi(found[2]) : 1;
  rule.styleCode = found[3];
  rule.kind = found[4];
  rule.parts = isStyle ? SplitFields(found[5].str()) : ShortFormParts(found[5]);
  if (isStyle && rule.parts.size() > 5)
    throw std::runtime_error("a style has at most five fields: question | a | b | c | d");
  return rule;
}

void ReadRuleAddition(QuestionRule& rule, const std::string& line) {
  if (line.starts_with("where ")) rule.where = line.substr(6);
  else if (line.starts_with("hint: ")) rule.hint = line.substr(6);
  else if (line.starts_with("say: ")) rule.say = line.substr(5);
  else throw std::runtime_error(R"(expected "where", "hint:" or "say:")");
}
