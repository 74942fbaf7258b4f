// LLVM 19's libc++ lacks std::from_chars for floating-point types, so we add it.
#pragma once
#include <cstdlib>
#include <string>

namespace std {

inline from_chars_result from_chars(const char* first, const char* last, double& value) {
  const char* at = first;
  auto digits = [&] {
    const char* from = at;
    while (at < last && *at >= '0' && *at <= '9') ++at;
    return at > from;
  };
  if (at < last && *at == '-') ++at;
  bool any = digits();
  if (at < last && *at == '.') {
    ++at;
    any |= digits();
  }
  if (!any) return {first, errc::invalid_argument};
  if (at < last && (*at == 'e' || *at == 'E')) {
    const char* before = at++;
    if (at < last && (*at == '-' || *at == '+')) ++at;
    if (!digits()) at = before;
  }
  const double read = strtod(string(first, at).c_str(), nullptr);
  if (__builtin_isinf(read)) return {at, errc::result_out_of_range};
  value = read;
  return {at, errc()};
}

inline from_chars_result from_chars(const char* first, const char* last, float& value) {
  double wide = value;
  const auto result = from_chars(first, last, wide);
  value = float(wide);
  return result;
}

}  // namespace std
