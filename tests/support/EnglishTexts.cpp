#include "support/EnglishTexts.h"

#include "engine/storage/Files.h"
#include "localisation/ILocalizationManager.h"

static std::string ReadLocale(const std::string& locale) {
  std::string texts = Files::Read("content/texts/" + locale + ".txt").value_or("");
  std::error_code noFolder;
  for (const auto& file : std::filesystem::directory_iterator("content/texts/" + locale, noFolder)) {
    texts += "\n" + Files::Read(file.path()).value();
  }
  return texts;
}

std::optional<std::string> ReadTextsFolder(const std::string& asset) {
  const std::string locale = asset.substr(asset.find('/') + 1);
  const std::string texts = ReadLocale(locale);
  const bool isListOfLocales = locale == "locales";
  const bool isTranslation = !locale.starts_with("en") && !texts.empty();
  if (isListOfLocales || isTranslation) return texts;

  // Regions such as en-US only have the texts that are different there.
  const std::string britishTexts = ReadLocale("en-GB") + "\n";
  return britishTexts + (texts.empty() ? "cultureOfTexts = en-GB" : texts);
}

static std::string language = "en-GB";

void UseEnglishTexts() {
  if (ILocalizationManager::IsLoaded() && ILocalizationManager::CurrentLanguage() == language) return;
  ILocalizationManager::OverrideTextSource(ReadTextsFolder);
  ILocalizationManager::OverrideDeviceLocale(language);
  // Other languages are loaded when the app starts, because the list of languages depends on the product.
  if (language == "en-GB") ILocalizationManager::InitializeAsync();
}

ScopedLanguage::ScopedLanguage(const std::string& locale) { language = locale; }
ScopedLanguage::~ScopedLanguage() {
  language = "en-GB";
  UseEnglishTexts();
}
