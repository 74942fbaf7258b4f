// Speech clips are named after the words they speak, so no index of clips is needed. All of the code is in this header
// because the content builder, which doesn't link src/concepts, must name its clips the same way.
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
  // Put wherever a part ends, so that the text can then be split there.
  const std::string separator = "||";
  const std::string soundsApart = sound.Replace(value, separator + "@$1" + separator);
  const std::string linesApart = Chars::ReplaceAll(soundsApart, "\n", separator);

  std::vector<std::string> parts;
  for (const std::string& piece : Chars::Split(linesApart, separator)) {
    const std::string withoutMarks = mark.Replace(piece, "");
    std::string part = Chars::Trim(spaces.Replace(withoutMarks, " "));
    if (!part.empty()) parts.push_back(std::move(part));
  }
  return parts;
}

inline char MapToAlphaNumeric(int64_t value) {
  return "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz"[(value % 62 + 62) % 62];
}

// The recorded clips' names were computed from UTF-16 units.
inline std::u16string ToUtf16(const std::string& text) {
  std::u16string units;
  for (char32_t code : Chars::ToCodePoints(text)) {
    const bool needsSurrogates = code > 0xFFFF;
    if (needsSurrogates) units += {char16_t(0xD800 + ((code - 0x10000) >> 10)), char16_t(0xDC00 + (code & 0x3FF))};
    else units += char16_t(code);
  }
  return units;
}

// Replaces the sentence's first 20 characters with letters and digits. The formula is arbitrary, but mustn't change,
// because the recorded clips are named this way.
inline std::string ScrambledStart(std::u16string units) {
  constexpr size_t maxLength = 20;
  const size_t count = units.size();
  for (size_t i = 0; i < count; ++i) {
    int64_t sum = units[i];
    const bool isInFirstHalf = i < count / 2;
    if (isInFirstHalf) sum += units[count - 1 - 2 * i];  // the loop may already have replaced this one
    units[i] = MapToAlphaNumeric(sum);
  }
  return std::string(units.begin(), units.begin() + std::min(count, maxLength));
}

// Returns the clip's name: for example, "eng_102Aab294_1" for "abc", "eng" and 1. Returns nothing if `sentence` has no
// letters or digits.
inline std::optional<std::string> AudioKeyForProduct(const std::string& sentence, const std::string& country,
                                                     int productId) {
  static const Pattern letterOrDigit("[A-Za-z0-9]");
  if (!letterOrDigit.IsFoundIn(sentence)) return {};

  const std::u16string units = ToUtf16(sentence);
  int64_t plainSum = 0, weightedSum = 0;
  for (size_t i = 0; i < units.size(); ++i) {
    const int64_t unit = units[i];
    plainSum += unit;
    weightedSum += int64_t(i + 1) * unit % 61;
  }
  return country + "_" + std::to_string(weightedSum) + ScrambledStart(units) + std::to_string(plainSum) + "_" +
         std::to_string(productId);
}

}  // namespace ConceptAudio
