#include "RecordKeys.h"

#include <fmt/format.h>

#include "engine/values/Pattern.h"

namespace lessons::keys {

namespace {

// Returns a colour such as "#FF8744" as settings for its r, g, b and a, from 0 to 1. Returns nothing for other texts.
std::vector<Setting> ColourSettings(const std::string& text, const Place& place) {
  static const Pattern colour("^#([0-9a-f]{2})([0-9a-f]{2})([0-9a-f]{2})([0-9a-f]{2})?$", Pattern::IgnoreCase);
  const auto found = colour.Find(text);
  if (!found) return {};

  const auto setting = [&](const char* key, const std::string& hexByte) {
    const int byte = std::stoi(hexByte, nullptr, 16);
    return Setting{.place = place, .key = key, .value = fmt::format("{:.4f}", byte / 255.0)};
  };
  const std::string opacity = (*found)[4].empty() ? "FF" : (*found)[4];
  return {setting("r", (*found)[1]), setting("g", (*found)[2]), setting("b", (*found)[3]), setting("a", opacity)};
}

}  // namespace

void Refuse(const Setting& setting, std::string_view wanted, std::string_view example) {
  setting.place.Fail(fmt::format("\"{}\" must be {}", setting.key, wanted),
                     fmt::format("  set {}: {}", setting.key, example));
}

bool ReadYesOrNo(const std::string& text, const Setting& setting) {
  const std::string word = SmallLetters(text);
  if (word != "yes" && word != "no") Refuse(setting, "yes or no", "yes");
  return word == "yes";
}

double ReadNumber(const std::string& text, const Setting& setting, bool whole) {
  static const Pattern wholeNumber(R"(^[-+]?[0-9]{1,9}$)");
  static const Pattern number(R"(^[-+]?[0-9]{1,9}(\.[0-9]+)?$)");
  if (whole && !wholeNumber.IsFoundIn(text)) Refuse(setting, "a whole number", "3");
  if (!number.IsFoundIn(text)) Refuse(setting, "a number", "1.5");
  return std::stod(text);
}

std::vector<Setting> InnerSettings(const std::string& text, const Setting& setting) {
  static const Pattern keyAndValue(R"(^(\w+) (.+)$)");
  const std::vector<Setting> ofColour = ColourSettings(text, setting.place);
  if (!ofColour.empty()) return ofColour;

  std::vector<Setting> inner;
  for (const std::string& field : SplitAt(text, ",")) {
    const auto found = keyAndValue.Find(field);
    if (!found) Refuse(setting, "a colour, or keys with their values", "\"#FF8744\" or \"x 0, y -300\"");
    inner.push_back({.place = setting.place, .key = (*found)[1], .value = (*found)[2]});
  }
  return inner;
}

}  // namespace lessons::keys
