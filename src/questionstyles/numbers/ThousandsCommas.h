#pragma once

#include <algorithm>
#include <string>

namespace numbers {

// Returns "1,234.5" for "1234.5".
inline std::string WithThousandsCommas(std::string number) {
  const int wholeDigits = int(std::min(number.find('.'), number.size()));
  for (int index = wholeDigits - 3; index > 0; index -= 3) number.insert(index, ",");
  return number;
}

}  // namespace numbers
