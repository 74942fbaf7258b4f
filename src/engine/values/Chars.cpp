#include "engine/values/Chars.h"

#include <cstdint>

namespace {

// How many bytes the character at the start of `text` has, or 0 if there is none that is valid.
size_t ValidCharSize(std::string_view text) {
  uint8_t lead = text[0];
  if (lead < 0x80) return 1;
  size_t size = lead >= 0xF0 ? 4 : lead >= 0xE0 ? 3 : 2;
  if (lead < 0xC2 || lead > 0xF4 || text.size() < size) return 0;
  for (size_t i = 1; i < size; ++i) {
    if ((uint8_t(text[i]) & 0xC0) != 0x80) return 0;
  }
  uint8_t second = text[1];
  bool tooLong = (lead == 0xE0 && second < 0xA0) || (lead == 0xF0 && second < 0x90);
  bool outside = (lead == 0xED && second >= 0xA0) || (lead == 0xF4 && second >= 0x90);
  return tooLong || outside ? 0 : size;
}

}  // namespace

std::string ValidUtf8(std::string_view text) {
  std::string valid;
  valid.reserve(text.size());
  while (!text.empty()) {
    size_t size = ValidCharSize(text);
    valid += size ? text.substr(0, size) : "\uFFFD";
    text.remove_prefix(size ? size : 1);
  }
  return valid;
}
