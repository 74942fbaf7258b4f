#include "engine/values/culture/Culture.h"

#include <fmt/format.h>
#include <unicode/dcfmtsym.h>
#include <unicode/dtfmtsym.h>
#include <unicode/translit.h>
#include <unicode/uloc.h>
#include <unicode/unistr.h>

#include <cmath>
#include <cstdlib>
#include <map>

#include "engine/values/Numbers.h"
#include "engine/values/Pattern.h"
#include "engine/values/culture/CultureData.h"

namespace {

using icu::DateFormatSymbols;
using icu::DecimalFormatSymbols;
using icu::UnicodeString;

std::string FromIcu(const UnicodeString& text) {
  std::string result;
  return text.toUTF8String(result);
}

UnicodeString ToIcu(std::string_view text) { return UnicodeString::fromUTF8({text.data(), int32_t(text.size())}); }

// Without this check, ICU would silently replace an unknown language with the device's language.
bool IsKnownLanguage(const icu::Locale& locale) {
  std::string language = locale.getLanguage();
  for (int i = 0; i < uloc_countAvailable(); ++i) {
    if (language == icu::Locale(uloc_getAvailable(i)).getLanguage()) return !language.empty();
  }
  return false;
}

std::vector<std::string> DateNames(const UnicodeString* names, int count) {
  std::vector<std::string> result;
  for (int i = 0; i < count; ++i) result.push_back(FromIcu(names[i]));
  return result;
}

std::shared_ptr<const CultureData> ReadCulture(std::string_view code) {
  auto data = std::make_shared<CultureData>();
  data->locale = icu::Locale(std::string(code).c_str());
  if (IsKnownLanguage(data->locale)) {
    data->code = code;
  } else {
    data->locale = icu::Locale::getRoot();
  }
  icu::Locale names = data->code.empty() ? icu::Locale::getEnglish() : data->locale;

  UErrorCode error = U_ZERO_ERROR;
  data->collator.reset(icu::Collator::createInstance(data->locale, error));
  DecimalFormatSymbols numbers(names, error);
  data->decimalSeparator = FromIcu(numbers.getSymbol(DecimalFormatSymbols::kDecimalSeparatorSymbol));
  data->groupSeparator = FromIcu(numbers.getSymbol(DecimalFormatSymbols::kGroupingSeparatorSymbol));

  DateFormatSymbols dates(names, error);
  auto months = [&](auto width) {
    int count = 0;
    auto* all = dates.getMonths(count, DateFormatSymbols::FORMAT, width);
    return DateNames(all, count);
  };
  // ICU counts weekdays from 1.
  auto weekdays = [&](auto width) {
    int count = 0;
    auto* all = dates.getWeekdays(count, DateFormatSymbols::FORMAT, width);
    return DateNames(all + 1, count - 1);
  };
  data->months = months(DateFormatSymbols::WIDE);
  data->shortMonths = months(DateFormatSymbols::ABBREVIATED);
  data->weekdays = weekdays(DateFormatSymbols::WIDE);
  data->shortWeekdays = weekdays(DateFormatSymbols::ABBREVIATED);
  return data;
}

struct NumberFormat {
  size_t digits = 1, minPlaces = 0, maxPlaces = 0;
  bool grouped = false;

  explicit NumberFormat(std::string_view format) {
    if (format.starts_with('n') || format.starts_with('N')) {
      grouped = true;
      minPlaces = maxPlaces = std::clamp<int64_t>(ParseInt64(format.substr(1)).value_or(2), 0, 28);
      return;
    }
    std::string_view whole = format.substr(0, format.find('.')), places = format.substr(whole.size());
    digits = std::ranges::count(whole, '0');
    minPlaces = std::ranges::count(places, '0');
    maxPlaces = minPlaces + std::ranges::count(places, '#');
  }
};

// The digits before and after the decimal point.
struct NumberDigits {
  std::string whole, places;

  explicit NumberDigits(const Decimal& value) {
    std::string text = value.Abs().ToString();
    whole = text.substr(0, text.find('.'));
    if (value.Places()) places = text.substr(whole.size() + 1);
  }
};

NumberDigits RoundHalvesUp(Decimal value, const NumberFormat& format) {
  Decimal half = Decimal::Parse(fmt::format("5e-{}", format.maxPlaces + 1), 0);
  value = value.Abs();
  NumberDigits digits(size_t(value.Places()) > format.maxPlaces ? value + half : value);
  digits.places.resize(format.maxPlaces, '0');
  while (digits.places.size() > format.minPlaces && digits.places.back() == '0') digits.places.pop_back();
  if (digits.whole == "0") digits.whole.clear();
  if (digits.whole.size() < format.digits) digits.whole.insert(0, format.digits - digits.whole.size(), '0');
  return digits;
}

}  // namespace

Culture::Culture(std::string_view code) {
  static auto* known = new std::map<std::string, std::shared_ptr<const CultureData>, std::less<>>;
  auto found = known->find(code);
  if (found == known->end()) found = known->emplace(code, ReadCulture(code)).first;
  data = found->second;
}

const Culture& Culture::Invariant() {
  static const auto* neutral = new Culture("");
  return *neutral;
}

std::string Culture::DeviceCultureCode() {
  for (const char* name : {"LC_ALL", "LC_MESSAGES"})  // ICU takes an empty variable for a language, so unset it
    if (const char* setting = std::getenv(name); setting && !*setting) unsetenv(name);
  const icu::Locale& device = icu::Locale::getDefault();
  // If no locale is set, ICU reports the variant POSIX.
  bool isSet = std::string_view(device.getVariant()) != "POSIX" && *device.getCountry();
  return device.getLanguage() + (isSet ? "-" + std::string(device.getCountry()) : "");
}

const std::string& Culture::Code() const { return data->code; }

std::string Culture::Upper(std::string_view text) const { return FromIcu(ToIcu(text).toUpper(data->locale)); }
std::string Culture::Lower(std::string_view text) const { return FromIcu(ToIcu(text).toLower(data->locale)); }
std::string Culture::Title(std::string_view text) const { return FromIcu(ToIcu(text).toTitle(nullptr, data->locale)); }

static std::unique_ptr<icu::Transliterator> CreateTransliterator(const char* rules) {
  UErrorCode error = U_ZERO_ERROR;
  return std::unique_ptr<icu::Transliterator>(
      icu::Transliterator::createInstance(UnicodeString(rules), UTRANS_FORWARD, error));
}

std::string Culture::TransliterateToLatin(std::string_view text) {
  static const Pattern chinese("\\p{Han}");
  thread_local const auto plain = CreateTransliterator("Latin-ASCII");
  UnicodeString result = ToIcu(text);
  if (chinese.IsFoundIn(text)) {
    thread_local const auto pinyin = CreateTransliterator("[:Han:] Han-Latin");  // slow to create, with 30,000 rules
    if (pinyin) pinyin->transliterate(result);
  }
  if (plain) plain->transliterate(result);
  return FromIcu(result);
}

int Culture::Compare(std::string_view a, std::string_view b) const {
  UErrorCode error = U_ZERO_ERROR;
  return data->collator->compareUTF8({a.data(), int32_t(a.size())}, {b.data(), int32_t(b.size())}, error);
}

std::string Culture::FormatNumber(const Decimal& value, std::string_view form) const {
  NumberFormat format(form);
  NumberDigits digits = form.empty() ? NumberDigits(value) : RoundHalvesUp(value, format);
  bool isZero = (digits.whole + digits.places).find_first_not_of('0') == std::string::npos;
  std::string text = digits.whole;
  for (size_t i = text.size(); format.grouped && i > 3;) text.insert(i -= 3, data->groupSeparator);
  if (!digits.places.empty()) text += data->decimalSeparator + digits.places;
  return value < 0 && !isZero ? "-" + text : text;
}

std::string Culture::FormatNumber(double value, std::string_view format) const {
  if (!(std::abs(value) < 7e28)) return ToShortestString(value);
  return FormatNumber(Decimal(value), format);
}
std::string Culture::FormatNumber(float value, std::string_view format) const {
  if (!(std::abs(value) < 7e28f)) return ToShortestString(value);
  return FormatNumber(Decimal(value), format);
}

const std::string& Culture::DecimalSeparator() const { return data->decimalSeparator; }
