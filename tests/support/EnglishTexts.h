// Loads the app's texts in British English, straight from content/texts. AppDriver calls this.
#pragma once

#include <optional>
#include <string>

void UseEnglishTexts();

// While this object exists, the device and the app's texts use another language, such as "es-ES".
class ScopedLanguage {
 public:
  explicit ScopedLanguage(const std::string& locale);
  ~ScopedLanguage();
  ScopedLanguage(const ScopedLanguage&) = delete;
};

// Returns a language's texts as the packaged catalogue has them, but without English in place of missing translations.
std::optional<std::string> ReadTextsFolder(const std::string& asset);
