#include "engine/objects/fields/FieldValues.h"

#include <charconv>

namespace {
// Created on first use, because the app sets its colour names before main runs.
std::function<std::optional<Color>(std::string_view)>& ColorByName() {
  static std::function<std::optional<Color>(std::string_view)> find;
  return find;
}

ValueError WrongValue(std::string_view text, const char* wanted) {
  return ValueError("'" + std::string(text) + "' is not " + wanted);
}

template <class T>
void ReadNumber(std::string_view text, T& value) {
  const char* end = text.data() + text.size();
  auto [rest, error] = std::from_chars(text.data(), end, value);
  if (error != std::errc() || rest != end) throw WrongValue(text, "a number");
}
}  // namespace

void SetNamedColorLookup(std::function<std::optional<Color>(std::string_view)> lookUp) {
  ColorByName() = std::move(lookUp);
}

std::vector<std::string_view> SplitAtWhitespace(std::string_view text) {
  std::vector<std::string_view> parts;
  while (true) {
    size_t begin = text.find_first_not_of(" \n\t");
    if (begin == text.npos) return parts;
    text.remove_prefix(begin);
    size_t end = std::min(text.find_first_of(" \n\t"), text.size());
    parts.push_back(text.substr(0, end));
    text.remove_prefix(end);
  }
}

void ParseFieldValue(std::string_view text, bool& value) {
  if (text != "yes" && text != "no") throw WrongValue(text, "yes or no");
  value = text == "yes";
}
void ParseFieldValue(std::string_view text, int& value) { ReadNumber(text, value); }
void ParseFieldValue(std::string_view text, float& value) { ReadNumber(text, value); }
void ParseFieldValue(std::string_view text, std::string& value) { value = text; }

void ParseFieldValue(std::string_view text, Vec2& value) {
  auto parts = SplitAtWhitespace(text);
  if (parts.empty() || parts.size() > 2) throw WrongValue(text, "a pair of numbers");
  ReadNumber(parts.front(), value.x);
  ReadNumber(parts.back(), value.y);  // a single number stands for both
}

void ParseFieldValue(std::string_view text, std::vector<Vec2>& points) {
  std::vector<float> numbers;
  ParseFieldValue(text, numbers);
  if (numbers.size() % 2) throw ValueError("points must be pairs of numbers");
  points.clear();
  for (size_t i = 0; i < numbers.size(); i += 2) points.push_back({numbers[i], numbers[i + 1]});
}

void ParseFieldValue(std::string_view text, Edges& value) {
  const auto parts = SplitAtWhitespace(text);
  const bool areAllTheSame = parts.size() == 1;
  if (!areAllTheSame && parts.size() != 4) throw WrongValue(text, "one or four numbers (left right top bottom)");
  float* edges[] = {&value.left, &value.right, &value.top, &value.bottom};
  for (size_t i = 0; i < 4; ++i) ReadNumber(areAllTheSame ? parts[0] : parts[i], *edges[i]);
}

// Takes "#RRGGBB" or "#RRGGBBAA".
static std::optional<Color> ParseHexColor(std::string_view code) {
  uint32_t bits = 0;
  const char* digits = code.data() + 1;
  const char* end = code.data() + code.size();
  const auto [rest, error] = std::from_chars(digits, end, bits, 16);
  if (error != std::errc() || rest != end) return {};

  const bool hasAlpha = code.size() == 9;
  if (!hasAlpha) return Color::Hex(bits);
  return Color::Hex(bits >> 8, (bits & 255) / 255.f);
}

static std::optional<Color> FindNamedColor(std::string_view name) {
  return ColorByName() ? ColorByName()(name) : std::nullopt;
}

// Returns 0.6 for the "60%" in "ink 60%".
static float ParseOpacity(std::string_view opacity, std::string_view wholeText) {
  if (opacity.back() != '%') throw WrongValue(wholeText, "a colour with an opacity, such as 60%");
  float percent = 0;
  ReadNumber(opacity.substr(0, opacity.size() - 1), percent);
  return percent / 100;
}

void ParseFieldValue(std::string_view text, Color& value) {
  const auto parts = SplitAtWhitespace(text);
  if (parts.empty() || parts.size() > 2) throw WrongValue(text, "a colour");

  const std::string_view name = parts[0];
  const bool isHex = name[0] == '#' && (name.size() == 7 || name.size() == 9);
  const std::optional<Color> color = isHex ? ParseHexColor(name) : FindNamedColor(name);
  if (!color) throw WrongValue(text, isHex ? "a colour" : "a known colour");
  value = *color;

  const bool hasOpacity = parts.size() == 2;
  if (hasOpacity) value.a *= ParseOpacity(parts[1], text);
}
