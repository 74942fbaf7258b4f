#include "localisation/ILocalizationManager.h"

#include "core/BuildSettings.h"
#include "core/Util.h"
#include "engine/assets/Catalogue.h"
#include "engine/scenes/DownloadState.h"
#include "engine/tasks/Waits.h"
#include "engine/values/Chars.h"
#include "engine/values/Log.h"
#include "localisation/CountryLocales.h"
#include "localisation/TextTable.h"
#include "localisation/Voices.h"

namespace {

std::optional<std::string> ReadCatalogue(const std::string& asset) {
  TextAsset found = Assets::LoadText(asset);
  return found ? std::optional(found.text) : std::nullopt;
}

// A line such as "es-ES", or "es-ES: tables" for a locale that only one product has.
struct OfferedLocale {
  std::string code, product;

  explicit OfferedLocale(std::string_view line) : code(line.substr(0, line.find(':'))) {
    if (code.size() < line.size()) product = Chars::Trim(line.substr(code.size() + 1));
  }
  bool IsForThisProduct() const { return product.empty() || product == Culture::Invariant().Lower(Util::GetProduct()); }
};

struct LocalizationState {
  std::function<std::optional<std::string>(const std::string& asset)> source = ReadCatalogue;
  std::string device = Culture::DeviceCultureCode();
  std::string forced;

  bool loaded = false;
  std::vector<OfferedLocale> locales;  // the first one is the default
  std::string selected;
  Culture culture = Culture::Invariant();
  TextTable texts;
};

LocalizationState& Localization() {
  static LocalizationState state;
  return state;
}

std::string CountryCodeOfDevice(std::string_view device) {
  std::string_view language = device.substr(0, device.find('-'));
  // Other regions use traditional characters, and we have no translation into those.
  if (device == "zh" || device == "zh-CN" || device == "zh-SG") return "chn";
  if (language == "pt") return "br";
  if (language == "es") return "esp";
  return device.ends_with("-US") ? "usa" : "eng";
}

// Chooses the locale based on the child's country, or on the device's if nobody has signed in yet (`forUser` is false).
std::string DetermineLocale(bool forUser) {
  const LocalizationState& state = Localization();
  if (BuildSettings::Instance->enableSceneSelector && !state.forced.empty()) return state.forced;
  const bool teachesEnglish =
      BuildSettings::IsCurrentProduct(Constants::ENGLISH) || BuildSettings::IsCurrentProduct(Constants::SPELL);
  if (teachesEnglish) return "en-GB";

  std::optional<std::string> country;
  if (forUser && ILocalizationManager::countryCodeOfUser) country = ILocalizationManager::countryCodeOfUser();
  if (country == "eur" || country == "oth") country.reset();  // Europe and Other, which don't tell us the language
  return ILocalizationManager::LocaleForCountryCode(country ? *country : CountryCodeOfDevice(state.device));
}

// Returns the locale as it is written in the list, or nullopt if this product doesn't have it.
std::optional<std::string> FindOfferedLocale(const std::string& wanted) {
  const Culture& neutral = Culture::Invariant();
  for (const OfferedLocale& locale : Localization().locales) {
    const bool isWanted = neutral.Lower(locale.code) == neutral.Lower(wanted);
    if (isWanted && locale.IsForThisProduct()) return locale.code;
  }
  return std::nullopt;
}

std::string FindLocaleOrDefault(const std::string& wanted) {
  const std::optional<std::string> offered = FindOfferedLocale(wanted);
  if (offered) return *offered;

  Log::Warning("No matching locale found for: {}", wanted);
  const LocalizationState& state = Localization();
  const bool wasForcedByDeveloper = wanted == state.forced;
  if (state.locales.empty() || wasForcedByDeveloper) return state.selected;
  // Don't keep the current locale, because it may be another child's. For example, a child from Wales gets English,
  // even if their sister has just used Spanish.
  return state.locales[0].code;
}

std::string AssetOf(const std::string& locale) { return std::string(ILocalizationManager::coreTable) + "/" + locale; }

void LoadTexts() {
  LocalizationState& state = Localization();
  const std::optional<std::string> file = state.source(AssetOf(state.selected));
  if (!file) return Log::Warning("Failed to load the texts of {}", state.selected);
  state.texts = ParseTextTable(*file);
  const auto culture = state.texts.find(cultureOfTexts);
  state.culture = Culture(culture == state.texts.end() ? state.selected : culture->second);
  state.loaded = true;
  ILocalizationManager::onTextsChanged.Call();
}

void StartLocalization() {
  LocalizationState& state = Localization();
  if (!state.locales.empty()) return;
  const std::string list = state.source("locales").value_or("");
  for (std::string_view line : LinesWithoutComments(list)) state.locales.emplace_back(line);
  if (state.locales.empty()) return Log::Warning("No locale is available");

  state.selected = state.locales[0].code;  // stays if a developer has forced a locale that isn't listed
  state.selected = FindLocaleOrDefault(DetermineLocale(/*forUser=*/false));
  LoadTexts();
}

}  // namespace

namespace ILocalizationManager {

Event<> onTextsChanged;
std::function<std::optional<std::string>()> countryCodeOfUser;

Task<void> InitializeAsync() {
  StartLocalization();
  return Task<void>::Finished();
}

bool IsLoaded() { return Localization().loaded; }

std::string GetTranslation(std::string_view key, std::string_view table) {
  const TextTable& texts = Localization().texts;
  const auto text = texts.find(key);
  const bool hasText = text != texts.end() && !text->second.empty();
  const bool isKnownTable = table == coreTable;  // the only one
  if (hasText && isKnownTable) return text->second;
  return "[MISSING: " + std::string(key) + "]";
}

std::string TranslationOf(const std::string& english) {
  const auto text = Localization().texts.find(english);
  return text == Localization().texts.end() ? english : text->second;
}

bool HasVoice() { return CurrentLanguage().starts_with("en") || HasNonEnglishVoice(CurrentLanguage()); }
std::string CurrentLanguage() { return Localization().selected; }
const Culture& CurrentCulture() { return Localization().culture; }

std::vector<std::string> GetAllLanguages() {
  if (!IsLoaded()) return {"en-GB"};
  std::vector<std::string> codes;
  for (const OfferedLocale& locale : Localization().locales)
    if (locale.IsForThisProduct()) codes.push_back(locale.code);
  return codes;
}

Task<void> SetLocaleForCurrentUserAsync() {
  StartLocalization();
  const std::string locale = FindLocaleOrDefault(DetermineLocale(/*forUser=*/true));
  if (locale == CurrentLanguage()) co_return;
  DownloadState download = RequestTextsDownload(AssetOf(locale));
  while (download == DownloadState::Downloading) {
    co_await NextFrame();
    download = RequestTextsDownload(AssetOf(locale));
  }

  const bool isOutdated = locale != FindLocaleOrDefault(DetermineLocale(/*forUser=*/true));
  if (isOutdated) co_return;  // another child has signed in since
  if (download == DownloadState::Failed) co_return Log::Warning("The texts for {} can't be fetched", locale);
  Localization().selected = locale;
  LoadTexts();
}

std::string LocaleForCountryCode(std::string_view countryCode) { return std::string(LocaleOfCountry(countryCode)); }

void SetForcedLocale(const std::string& locale) {
  Localization().forced = locale;
  SetLocaleForCurrentUserAsync();
}

void OverrideTextSource(std::function<std::optional<std::string>(const std::string& asset)> source) {
  auto& state = Localization();
  state = {.source = std::move(source), .device = state.device};
}

void OverrideDeviceLocale(const std::string& locale) { Localization().device = locale; }

}  // namespace ILocalizationManager
