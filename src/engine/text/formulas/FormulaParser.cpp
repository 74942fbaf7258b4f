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
  std::vector<size_t> closing(text.size());
  std::vector<size_t> open;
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
    while (position < end) ReadNext();
    return std::move(row);
  }

 private:
  void ReadNext();
  void ReadGroup();
  void ReadPower();
  void ReadCommand();
  void ReadEscapedSign();
  void ReadSign(char32_t sign);
  void ReadRoot();
  // Return false, and read nothing, if the command isn't complete.
  bool ReadFraction();
  bool ReadGap();

  void AddText(std::u32string_view more);
  void AddPart(FormulaKind kind, Formula inner, Formula below = {}) {
    row.push_back({.kind = kind, .inner = inner, .below = below});
  }
  void SkipSpaces() {
    while (position < end && text[position] == ' ') position++;
  }
  bool Skip(std::u32string_view word);
  bool SkipDegrees();
  std::optional<std::u32string_view> ReadBraces();  // returns the contents of the next pair
  std::optional<std::u32string_view> ReadExponent();
  std::u32string_view ReadDigits();
  Formula ParseInner(std::u32string_view contents) const;

  std::u32string_view text;
  std::vector<size_t> closing;
  size_t position = 0, end;
  int depth = 0;
  Formula row;
};

void FormulaParser::AddText(std::u32string_view more) {
  const bool followsText = !row.empty() && row.back().kind == FormulaKind::Text;
  if (!followsText) row.emplace_back();
  row.back().text += more;
}

// Returns false if the text doesn't go on with this word.
bool FormulaParser::Skip(std::u32string_view word) {
  if (!text.substr(position).starts_with(word)) return false;
  position += word.size();
  return true;
}

std::optional<std::u32string_view> FormulaParser::ReadBraces() {
  const size_t start = position;
  SkipSpaces();
  const size_t open = position;
  const bool hasBraces = open < end && text[open] == '{' && closing[open] > 0;
  if (!hasBraces) {
    position = start;
    return {};
  }
  position = closing[open] + 1;
  return text.substr(open + 1, closing[open] - open - 1);
}

std::u32string_view FormulaParser::ReadDigits() {
  const size_t start = position;
  while (position < end && IsDigit(text[position])) position++;
  return text.substr(start, position - start);
}

Formula FormulaParser::ParseInner(std::u32string_view contents) const {
  if (depth >= maxFormulaDepth) {
    FormulaPart plainText;
    plainText.text = contents;
    return {plainText};
  }
  FormulaParser parser(contents);
  parser.depth = depth + 1;
  return parser.Read();
}

void FormulaParser::ReadNext() {
  const char32_t next = text[position];
  if (next == '{' && closing[position] > 0) return ReadGroup();
  if (next == '^') return ReadPower();
  if (next == '\\') return ReadCommand();
  AddText({&next, 1});
  position++;
}

// Reads an opening brace, which either begins a fraction such as {1}\over{2}, or is plain text.
void FormulaParser::ReadGroup() {
  const size_t start = position;
  const std::u32string_view above = *ReadBraces();
  SkipSpaces();
  const bool isFraction = Skip(U"\\over");
  std::optional<std::u32string_view> below;
  if (isFraction) below = ReadBraces();
  if (below) return AddPart(FormulaKind::Fraction, ParseInner(above), ParseInner(*below));
  position = start + 1;
  AddText(U"{");
}

void FormulaParser::ReadPower() {
  position++;
  const bool isDegrees = SkipDegrees();
  if (isDegrees) return AddText(U"°");
  const std::optional<std::u32string_view> exponent = ReadExponent();
  if (!exponent) return AddText(U"^");
  AddPart(FormulaKind::Power, ParseInner(*exponent));
}

// Skips an "o" or a circle that stands for degrees, as in 90^o. In x^or, the "o" is an ordinary exponent.
bool FormulaParser::SkipDegrees() {
  const bool isCircle = Skip(U"\\circ") || Skip(U"{\\circ}") || Skip(U"{o}");
  if (isCircle) return true;
  const bool isEndOfWord = position + 1 >= end || !IsLetter(text[position + 1]);
  const bool isLetterO = position < end && text[position] == 'o' && isEndOfWord;
  if (isLetterO) position++;
  return isLetterO;
}

// Reads braces, a number or a single letter.
std::optional<std::u32string_view> FormulaParser::ReadExponent() {
  const std::optional<std::u32string_view> contents = ReadBraces();
  if (contents) return contents;
  const std::u32string_view digits = ReadDigits();
  if (!digits.empty()) return digits;
  const bool isLetter = position < end && IsLetter(text[position]);
  if (!isLetter) return {};
  position++;
  return text.substr(position - 1, 1);
}

void FormulaParser::ReadCommand() {
  const size_t start = position;
  position++;
  if (position < end && !IsLetter(text[position])) return ReadEscapedSign();

  while (position < end && IsLetter(text[position])) position++;
  const std::u32string_view name = text.substr(start + 1, position - start - 1);
  if (name == U"times") return ReadSign(U'×');
  if (name == U"div") return ReadSign(U'÷');
  if (name == U"circ") return AddText(U"°");
  if (name == U"sqrt") return ReadRoot();
  if (name == U"nunitosemibold") {  // a font name that many formulas start with
    Skip(U" ");
    return;
  }

  bool isRead = false;
  if (name == U"frac" || name == U"cfrac") isRead = ReadFraction();
  if (name == U"gap") isRead = ReadGap();
  if (!isRead) AddText(text.substr(start, position - start));
}

// Reads the sign after a backslash. If it's no special one, the backslash is plain text.
void FormulaParser::ReadEscapedSign() {
  const char32_t sign = text[position];
  const bool isEscaped = sign == '$' || sign == '%';
  const bool beginsOrEndsFormula = sign == '(' || sign == ')' || sign == '[' || sign == ']';
  if (!isEscaped && !beginsOrEndsFormula) return AddText(U"\\");
  position++;
  if (isEscaped) AddText({&sign, 1});
}

// Adds a sign, with a space before it if there is none yet, and exactly one after it.
void FormulaParser::ReadSign(char32_t sign) {
  const bool needsSpaceBefore =
      !row.empty() && !(row.back().kind == FormulaKind::Text && row.back().text.ends_with(U' '));
  if (needsSpaceBefore) AddText(U" ");
  AddText({&sign, 1});
  SkipSpaces();
  if (position < end) AddText(U" ");
}

bool FormulaParser::ReadFraction() {
  const size_t start = position;
  const std::optional<std::u32string_view> above = ReadBraces();
  std::optional<std::u32string_view> below;
  if (above) below = ReadBraces();
  if (!below) {
    position = start;
    return false;
  }
  AddPart(FormulaKind::Fraction, ParseInner(*above), ParseInner(*below));
  return true;
}

void FormulaParser::ReadRoot() {
  const std::optional<std::u32string_view> contents = ReadBraces();
  if (contents) return AddPart(FormulaKind::Root, ParseInner(*contents));

  const size_t start = position;
  SkipSpaces();
  const std::u32string_view digits = ReadDigits();
  if (!digits.empty()) return AddPart(FormulaKind::Root, ParseInner(digits));
  position = start;
  AddText(U"√");
}

bool FormulaParser::ReadGap() {
  constexpr float maxSide = 10000;
  const size_t start = position;
  std::string numbers;
  for (char32_t c : ReadBraces().value_or(U"")) numbers += c < 128 ? char(c) : '?';
  Vec2 size;
  std::sscanf(numbers.c_str(), "%f %f", &size.x, &size.y);

  const bool isPossible = size.x > 0 && size.x < maxSide && size.y >= 0 && size.y < maxSide;
  if (!isPossible) {
    position = start;
    return false;
  }
  row.push_back({.kind = FormulaKind::Gap, .gap = size});
  return true;
}

}  // namespace

Formula ParseFormula(std::string_view text) { return FormulaParser(Chars::ToCodePoints(text)).Read(); }
