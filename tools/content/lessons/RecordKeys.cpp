#include "RecordKeys.h"

#include <fmt/format.h>

#include "engine/values/Pattern.h"

namespace lessons::keys {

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
  static const Pattern colour("^#([0-9a-f]{6})([0-9a-f]{2})?$", Pattern::IgnoreCase);
  static const Pattern pair(R"(^(\w+) (.+)$)");
  std::vector<Setting> inner;
  const auto add = [&](const std::string& key, const std::string& value) {
    inner.push_back({.place = setting.place, .key = key, .value = value});
  };
  if (const auto found = colour.Find(text)) {
    const std::string opacity = (*found)[2].empty() ? "FF" : (*found)[2];
    const std::string digits = (*found)[1] + opacity;
    for (int i = 0; i < 4; i++) {
      const int byte = std::stoi(digits.substr(2 * i, 2), nullptr, 16);
      add({"rgba"[i]}, fmt::format("{:.4f}", byte / 255.0));
    }
    return inner;
  }

  for (const std::string& field : SplitAt(text, ",")) {
    const auto found = pair.Find(field);
    if (!found) Refuse(setting, "a colour, or keys with their values", "\"#FF8744\" or \"x 0, y -300\"");
    add((*found)[1], (*found)[2]);
  }
  return inner;
}

}  // namespace lessons::keys
