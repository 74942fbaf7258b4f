#include "engine/objects/fields/FieldValues.h"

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
void ParseFieldValue(std::string_view text, int64_t& value) { ReadNumber(text, value); }
void ParseFieldValue(std::string_view text, float& value) { ReadNumber(text, value); }
void ParseFieldValue(std::string_view text, double& value) { ReadNumber(text, value); }
void ParseFieldValue(std::string_view text, std::string& value) { value = text; }

void ParseFieldValue(std::string_view text, Vec2& value) {
  auto parts = SplitAtWhitespace(text);
  if (parts.empty() || parts.size() > 2) throw WrongValue(text, "a pair of numbers");
  ReadNumber(parts.front(), value.x);
  ReadNumber(parts.back(), value.y);
}

void ParseFieldValue(std::string_view text, Edges& value) {
  auto parts = SplitAtWhitespace(text);
  if (parts.size() != 1 && parts.size() != 4) throw WrongValue(text, "one or four numbers (left right top bottom)");
  float* edges[] = {&value.left, &value.right, &value.top, &value.bottom};
  for (size_t i = 0; i < 4; ++i) ReadNumber(parts[parts.size() == 1 ? 0 : i], *edges[i]);
}

void ParseFieldValue(std::string_view text, Color& value) {
  auto parts = SplitAtWhitespace(text);
  if (parts.empty() || parts.size() > 2) throw WrongValue(text, "a colour");
  std::string_view name = parts[0];
  if (name[0] == '#' && (name.size() == 7 || name.size() == 9)) {
    uint32_t bits = 0;
    auto [rest, error] = std::from_chars(name.data() + 1, name.data() + name.size(), bits, 16);
    if (error != std::errc() || rest != name.data() + name.size()) throw WrongValue(text, "a colour");
    value = name.size() == 7 ? Color::Hex(bits) : Color::Hex(bits >> 8, (bits & 255) / 255.f);
  } else {
    auto named = ColorByName() ? ColorByName()(name) : std::nullopt;
    if (!named) throw WrongValue(text, "a known colour");
    value = *named;
  }
  if (parts.size() == 2) {
    if (parts[1].back() != '%') throw WrongValue(text, "a colour with an opacity, such as 60%");
    float percent = 0;
    ReadNumber(parts[1].substr(0, parts[1].size() - 1), percent);
    value.a *= percent / 100;
  }
}
