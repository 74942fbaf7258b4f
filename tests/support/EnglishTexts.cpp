#include "support/EnglishTexts.h"

#include "engine/storage/Files.h"
#include "localisation/ILocalizationManager.h"

std::optional<std::string> ReadTextsFolder(const std::string& asset) {
  std::string name = asset.substr(asset.find('/') + 1);
  std::string own = Files::Read("content/texts/" + name + ".txt").value_or("");
  return name == "locales" ? own : Files::Read("content/texts/en-GB.txt").value() + "\n" + own;
}

void UseEnglishTexts() {
  if (ILocalizationManager::IsLoaded() && ILocalizationManager::CurrentLanguage() == "en-GB") return;
  ILocalizationManager::SetSource(ReadTextsFolder);
  ILocalizationManager::SetDeviceLocale("en-GB");
  ILocalizationManager::InitializeAsync();
}
