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
  const std::string language = locale.getLanguage();
  if (language.empty()) return false;
  for (int i = 0; i < uloc_countAvailable(); ++i) {
    if (language == icu::Locale(uloc_getAvailable(i)).getLanguage()) return true;
  }
  return false;
}

std::vector<std::string> MonthNames(const DateFormatSymbols& dates, DateFormatSymbols::DtWidthType width) {
  int count = 0;
  const UnicodeString* names = dates.getMonths(count, DateFormatSymbols::FORMAT, width);
  std::vector<std::string> months;
  for (int i = 0; i < count; ++i) months.push_back(FromIcu(names[i]));
  return months;
}

std::vector<std::string> WeekdayNames(const DateFormatSymbols& dates, DateFormatSymbols::DtWidthType width) {
  int count = 0;
  const UnicodeString* names = dates.getWeekdays(count, DateFormatSymbols::FORMAT, width);
  std::vector<std::string> weekdays;
  for (int i = 1; i < count; ++i) weekdays.push_back(FromIcu(names[i]));  // ICU counts weekdays from 1
  return weekdays;
}

// ICU would take an empty setting for a language. Call this before using ICU's locales, because many of its functions
// read the device's language, and ICU then remembers it.
void UnsetEmptyLocaleVariables() {
  for (const char* name : {"LC_ALL", "LC_MESSAGES"}) {
    const char* setting = std::getenv(name);
    const bool isEmpty = setting && !*setting;
    if (isEmpty) unsetenv(name);
  }
}

std::shared_ptr<const CultureData> ReadCulture(std::string_view code) {
  UnsetEmptyLocaleVariables();
  auto data = std::make_shared<CultureData>();
  data->locale = icu::Locale(std::string(code).c_str());
  if (IsKnownLanguage(data->locale)) data->code = code;
  else data->locale = icu::Locale::getRoot();
  const icu::Locale names = data->code.empty() ? icu::Locale::getEnglish() : data->locale;

  UErrorCode error = U_ZERO_ERROR;
  data->collator.reset(icu::Collator::createInstance(data->locale, error));
  const DecimalFormatSymbols numbers(names, error);
  data->decimalSeparator = FromIcu(numbers.getSymbol(DecimalFormatSymbols::kDecimalSeparatorSymbol));
  data->groupSeparator = FromIcu(numbers.getSymbol(DecimalFormatSymbols::kGroupingSeparatorSymbol));

  const DateFormatSymbols dates(names, error);
  data->months = MonthNames(dates, DateFormatSymbols::WIDE);
  data->shortMonths = MonthNames(dates, DateFormatSymbols::ABBREVIATED);
  data->weekdays = WeekdayNames(dates, DateFormatSymbols::WIDE);
  data->shortWeekdays = WeekdayNames(dates, DateFormatSymbols::ABBREVIATED);
  return data;
}

struct NumberFormat {
  size_t minDigits = 1;  // before the decimal point
  size_t minPlaces = 0;
  size_t maxPlaces = 0;
  bool grouped = false;

  // Reads a format such as "n2" or "0.0##".
  explicit NumberFormat(std::string_view format) {
    if (format.starts_with('n') || format.starts_with('N')) {
      const int64_t places = ParseInt64(format.substr(1)).value_or(2);
      grouped = true;
      minPlaces = maxPlaces = std::clamp<int64_t>(places, 0, 28);
      return;
    }
    const std::string_view whole = format.substr(0, format.find('.'));
    const std::string_view places = format.substr(whole.size());
    minDigits = std::ranges::count(whole, '0');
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

NumberDigits RoundHalvesUp(Decimal value, size_t places) {
  value = value.Abs();
  const bool hasExtraPlaces = size_t(value.Places()) > places;
  // Adding half of the last place rounds up when the extra places are cut off.
  if (hasExtraPlaces) value += Decimal::Parse(fmt::format("5e-{}", places + 1), 0);

  NumberDigits digits(value);
  digits.places.resize(places, '0');  // cuts off extra places, or adds zeros
  return digits;
}

NumberDigits FormatDigits(const Decimal& value, const NumberFormat& format) {
  NumberDigits digits = RoundHalvesUp(value, format.maxPlaces);
  while (digits.places.size() > format.minPlaces && digits.places.back() == '0') digits.places.pop_back();
  if (digits.whole == "0") digits.whole.clear();  // a format such as ".00" shows ".50"
  if (digits.whole.size() < format.minDigits) digits.whole.insert(0, format.minDigits - digits.whole.size(), '0');
  return digits;
}

// Turns "1234567" into "1,234,567".
std::string GroupDigits(std::string digits, const std::string& separator) {
  for (int i = int(digits.size()) - 3; i > 0; i -= 3) digits.insert(i, separator);
  return digits;
}

}  // namespace

Culture::Culture(std::string_view code) {
  static auto* cache = new std::map<std::string, std::shared_ptr<const CultureData>, std::less<>>;
  auto cached = cache->find(code);
  if (cached == cache->end()) cached = cache->emplace(code, ReadCulture(code)).first;
  data = cached->second;
}

const Culture& Culture::Invariant() {
  static const auto* neutral = new Culture("");
  return *neutral;
}

std::string Culture::DeviceCultureCode() {
  UnsetEmptyLocaleVariables();
  const icu::Locale& device = icu::Locale::getDefault();
  const std::string language = device.getLanguage();
  const std::string region = device.getCountry();
  // If no locale is set, ICU reports the variant POSIX.
  const bool isLocaleSet = std::string_view(device.getVariant()) != "POSIX";
  return isLocaleSet && !region.empty() ? language + "-" + region : language;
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
  const NumberFormat format(form);
  const NumberDigits digits = form.empty() ? NumberDigits(value) : FormatDigits(value, format);
  std::string text = format.grouped ? GroupDigits(digits.whole, data->groupSeparator) : digits.whole;
  if (!digits.places.empty()) text += data->decimalSeparator + digits.places;

  const bool isZero = (digits.whole + digits.places).find_first_not_of('0') == std::string::npos;
  const bool isNegative = value < 0 && !isZero;  // -0.4 without decimal places is 0, not -0
  return isNegative ? "-" + text : text;
}

std::string Culture::FormatNumber(double value, std::string_view format) const {
  const bool fitsDecimal = std::abs(value) < 7e28;  // false for NaN
  return fitsDecimal ? FormatNumber(Decimal(value), format) : ToShortestString(value);
}
std::string Culture::FormatNumber(float value, std::string_view format) const {
  const bool fitsDecimal = std::abs(value) < 7e28f;  // false for NaN
  return fitsDecimal ? FormatNumber(Decimal(value), format) : ToShortestString(value);
}

const std::string& Culture::DecimalSeparator() const { return data->decimalSeparator; }
