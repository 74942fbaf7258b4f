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

Html FillPattern(std::string_view pattern, const std::vector<std::string>& values) {
  Html filled;
  size_t from = 0;
  for (const std::string& value : values) {
    const size_t gap = pattern.find("{}", from);
    if (gap == pattern.npos) throw std::logic_error("a page template has more values than placeholders");
    filled.text.append(pattern, from, gap - from).append(value);
    from = gap + 2;
  }
  if (pattern.find("{}", from) != pattern.npos)
    throw std::logic_error("a page template has more placeholders than values");
  filled.text.append(pattern, from);
  return filled;
}

}  // namespace Services
