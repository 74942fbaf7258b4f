#include "services/pages/Html.h"

#include <stdexcept>

namespace Services {

std::string Escape(std::string_view text) {
  std::string escaped;
  for (char letter : text) {
    switch (letter) {
      case '&': escaped += "&amp;"; break;
      case '<': escaped += "&lt;"; break;
      case '>': escaped += "&gt;"; break;
      case '"': escaped += "&quot;"; break;
      case '\'': escaped += "&#39;"; break;
      default: escaped += letter;
    }
  }
  return escaped;
}

Html FillPattern(std::string_view pattern, const std::vector<std::string>& escapedValues) {
  constexpr std::string_view placeholder = "{}";
  Html filled;
  size_t position = 0;
  for (const std::string& value : escapedValues) {
    const size_t next = pattern.find(placeholder, position);
    if (next == pattern.npos) throw std::logic_error("a page template has more values than placeholders");
    filled.text.append(pattern, position, next - position);
    filled.text.append(value);
    position = next + placeholder.size();
  }
  const bool isComplete = pattern.find(placeholder, position) == pattern.npos;
  if (!isComplete) throw std::logic_error("a page template has more placeholders than values");
  filled.text.append(pattern, position);
  return filled;
}

}  // namespace Services
