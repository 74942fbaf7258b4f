// The language for each country. The local services use this, too, because they write the news about a child's friends
// in the child's language.
#pragma once

#include <string_view>
#include <utility>

inline constexpr std::pair<std::string_view, std::string_view> localesOfCountries[] = {
    {"wal", "cy-GB"}, {"aus", "en-AU"},    {"roi", "en-IE"}, {"nz", "en-NZ"},  {"can", "en-CA"},
    {"usa", "en-US"}, {"usanew", "en-US"}, {"br", "pt-BR"},  {"bra", "pt-BR"}, {"pt", "pt-BR"},
    {"prt", "pt-BR"}, {"esp", "es-ES"},    {"dom", "es-ES"}, {"col", "es-ES"}, {"chn", "zh-CN"}};

// All other countries get British English.
constexpr std::string_view LocaleOfCountry(std::string_view country) {
  for (auto [code, locale] : localesOfCountries) {
    if (code == country) return locale;
  }
  return "en-GB";
}
