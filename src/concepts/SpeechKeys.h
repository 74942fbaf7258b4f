// Speech clips are named after the words they speak, so no index of clips is needed. All of the code is in this header
// because the content builder, which only links the engine, must name its clips the same way.
#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/values/Chars.h"
#include "engine/values/Pattern.h"

namespace ConceptAudio {

// Splits spoken text into its parts: each line without markup, and "@" plus the path for each <audio src="…" />.
inline std::vector<std::string> ProcessValue(const std::string& value) {
  static const Pattern sound("<audio src=\"(.*?)\" />"), mark("<\\S.*?>"), spaces(" {2,}");
  std::vector<std::string> parts;
  for (const std::string& piece : Chars::Split(Chars::ReplaceAll(sound.Replace(value, "||@$1||"), "\n", "||"), "||")) {
    std::string part = Chars::Trim(spaces.Replace(mark.Replace(piece, ""), " "));
    if (!part.empty()) parts.push_back(std::move(part));
  }
  return parts;
}

inline char MapToAlphaNumeric(int64_t value) {
  return "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz"[(value % 62 + 62) % 62];
}

inline std::u16string ToUtf16(const std::string& text) {
  std::u16string units;
  for (char32_t code : Chars::ToCodePoints(text)) {
    if (code > 0xFFFF) units += {char16_t(0xD800 + ((code - 0x10000) >> 10)), char16_t(0xDC00 + (code & 0x3FF))};
    else units += char16_t(code);
  }
  return units;
}

// Returns the clip's name: for example, "eng_102Aab294_1" for "abc", "eng" and 1. Returns nothing if `sentence` has no
// letters or digits.
inline std::optional<std::string> AudioKeyForProduct(const std::string& sentence, const std::string& country,
                                                     int productId) {
  static const Pattern letterOrDigit("[A-Za-z0-9]");
  if (!letterOrDigit.IsFoundIn(sentence)) return {};

  std::u16string units = ToUtf16(sentence);
  const size_t count = units.size();
  int64_t sum = 0, total = 0;
  for (size_t i = 0; i < count; ++i) {
    const int64_t unit = units[i];
    total += unit;
    sum += int64_t(i + 1) * unit % 61;
    // This may add a character that the loop has already replaced. Don't fix that, because the recorded clips are named
    // this way.
    units[i] = MapToAlphaNumeric(i < count / 2 ? unit + units[count - 1 - 2 * i] : unit);
  }
  const std::string start(units.begin(), units.begin() + std::min<size_t>(count, 20));
  return country + "_" + std::to_string(sum) + start + std::to_string(total) + "_" + std::to_string(productId);
}

}  // namespace ConceptAudio
