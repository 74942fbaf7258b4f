#include "engine/text/formulas/FormulaParser.h"

#include <cstdio>
#include <optional>

#include "engine/values/Chars.h"

namespace {

using FormulaKind = FormulaPart::Kind;

constexpr int maxFormulaDepth = 12;

bool IsDigit(char32_t c) { return c >= '0' && c <= '9'; }
bool IsLetter(char32_t c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }

// Returns the position of the closing brace for each opening brace, or 0 if there is none.
std::vector<size_t> MatchBraces(std::u32string_view text) {
  std::vector<size_t> closing(text.size()), open;
  for (size_t i = 0; i < text.size(); i++) {
    if (text[i] == '{') open.push_back(i);
    if (text[i] != '}' || open.empty()) continue;
    closing[open.back()] = i;
    open.pop_back();
  }
  return closing;
}

class FormulaParser {
 public:
  explicit FormulaParser(std::u32string_view text) : text(text), closing(MatchBraces(text)), end(text.size()) {}

  Formula Read() {
    while (at < end) ReadNext();
    return std::move(row);
  }

 private:
  void ReadNext();
  void ReadGroup();
  void ReadPower();
  void ReadCommand();
  void ReadSign(char32_t sign);
  bool ReadFraction();
  bool ReadRoot();
  bool ReadGap();

  void AddText(std::u32string_view more);
  void AddPart(FormulaKind kind, Formula inner, Formula below = {}) { row.push_back({kind, {}, inner, below, {}}); }
  void SkipSpaces() {
    while (at < end && text[at] == ' ') at++;
  }
  bool Skip(std::u32string_view word);
  std::optional<std::u32string_view> Braces();  // the contents of the next pair
  std::u32string_view Digits();
  Formula Inner(std::u32string_view part) const;

  std::u32string_view text;
  std::vector<size_t> closing;
  size_t at = 0, end;
  int depth = 0;
  Formula row;
};

void FormulaParser::AddText(std::u32string_view more) {
  if (row.empty() || row.back().kind != FormulaKind::Text) row.emplace_back();
  row.back().text += more;
}

bool FormulaParser::Skip(std::u32string_view word) {
  if (!text.substr(at).starts_with(word)) return false;
  at += word.size();
  return true;
}

std::optional<std::u32string_view> FormulaParser::Braces() {
  size_t before = at;
  SkipSpaces();
  if (at < end && text[at] == '{' && closing[at] > 0) {
    std::u32string_view inside = text.substr(at + 1, closing[at] - at - 1);
    at = closing[at] + 1;
    return inside;
  }
  at = before;
  return {};
}

std::u32string_view FormulaParser::Digits() {
  size_t first = at;
  while (at < end && IsDigit(text[at])) at++;
  return text.substr(first, at - first);
}

Formula FormulaParser::Inner(std::u32string_view part) const {
  if (depth >= maxFormulaDepth) return {{FormulaKind::Text, std::u32string(part), {}, {}, {}}};
  FormulaParser reader(part);
  reader.depth = depth + 1;
  return reader.Read();
}

void FormulaParser::ReadNext() {
  if (text[at] == '{' && closing[at] > 0) return ReadGroup();
  if (text[at] == '^') return ReadPower();
  if (text[at] == '\\') return ReadCommand();
  AddText(text.substr(at++, 1));
}

// Reads an opening brace, which either begins a fraction such as {1}\over{2}, or is plain text.
void FormulaParser::ReadGroup() {
  size_t first = at;
  std::u32string_view above = *Braces();
  SkipSpaces();
  if (Skip(U"\\over")) {
    if (auto below = Braces()) return AddPart(FormulaKind::Fraction, Inner(above), Inner(*below));
  }
  at = first + 1;
  AddText(U"{");
}

void FormulaParser::ReadPower() {
  at++;
  if (Skip(U"\\circ") || Skip(U"{\\circ}") || Skip(U"{o}")) return AddText(U"°");
  if (at < end && text[at] == 'o' && (at + 1 == end || !IsLetter(text[at + 1]))) return at++, AddText(U"°");
  if (auto power = Braces()) return AddPart(FormulaKind::Power, Inner(*power));
  std::u32string_view power = Digits();
  if (power.empty() && at < end && IsLetter(text[at])) power = text.substr(at++, 1);
  if (power.empty()) return AddText(U"^");
  AddPart(FormulaKind::Power, Inner(power));
}

void FormulaParser::ReadCommand() {
  size_t first = at++;
  if (at < end && !IsLetter(text[at])) {
    char32_t c = text[at++];
    if (c == '$' || c == '%') return AddText({&c, 1});
    if (c == '(' || c == ')' || c == '[' || c == ']') return;  // the start or end of a formula
    at = first + 1;
    return AddText(U"\\");
  }
  while (at < end && IsLetter(text[at])) at++;
  std::u32string_view name = text.substr(first + 1, at - first - 1);
  if (name == U"times") return ReadSign(U'×');
  if (name == U"div") return ReadSign(U'÷');
  if (name == U"circ") return AddText(U"°");
  if (name == U"nunitosemibold") return Skip(U" "), void();  // a font name that many formulas start with
  if ((name == U"frac" || name == U"cfrac") && ReadFraction()) return;
  if (name == U"sqrt" && ReadRoot()) return;
  if (name == U"gap" && ReadGap()) return;
  AddText(text.substr(first, at - first));
}

// Adds a sign with one space on each side, however many there were.
void FormulaParser::ReadSign(char32_t sign) {
  bool first = row.empty() || (row.back().kind == FormulaKind::Text && row.back().text.ends_with(U' '));
  if (!first) AddText(U" ");
  AddText({&sign, 1});
  SkipSpaces();
  if (at < end) AddText(U" ");
}

bool FormulaParser::ReadFraction() {
  size_t before = at;
  auto above = Braces(), below = above ? Braces() : std::nullopt;
  if (!below) return at = before, false;
  AddPart(FormulaKind::Fraction, Inner(*above), Inner(*below));
  return true;
}

bool FormulaParser::ReadRoot() {
  if (auto inside = Braces()) return AddPart(FormulaKind::Root, Inner(*inside)), true;
  size_t before = at;
  SkipSpaces();
  std::u32string_view digits = Digits();
  if (digits.empty()) return at = before, AddText(U"√"), true;
  return AddPart(FormulaKind::Root, Inner(digits)), true;
}

bool FormulaParser::ReadGap() {
  size_t before = at;
  std::string numbers;
  for (char32_t c : Braces().value_or(U"")) numbers += c < 128 ? char(c) : '?';
  Vec2 size;
  std::sscanf(numbers.c_str(), "%f %f", &size.x, &size.y);
  bool possible = size.x > 0 && size.x < 10000 && size.y >= 0 && size.y < 10000;
  if (!possible) return at = before, false;
  row.push_back({FormulaKind::Gap, {}, {}, {}, size});
  return true;
}

}  // namespace

Formula ParseFormula(std::string_view text) { return FormulaParser(Chars::ToCodePoints(text)).Read(); }
