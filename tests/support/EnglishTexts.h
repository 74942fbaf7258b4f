// The app's texts in British English, straight from content/texts. AppDriver sets them up.
#pragma once

#include <optional>
#include <string>

void UseEnglishTexts();

// For the life of this object, the device and its texts speak another language: "es-ES".
class OtherLanguage {
 public:
  explicit OtherLanguage(const std::string& locale);
  ~OtherLanguage();
  OtherLanguage(const OtherLanguage&) = delete;
};

// A file of content/texts as the packaged catalogue has it. But what a translation lacks shows as missing, not in
// English.
std::optional<std::string> ReadTextsFolder(const std::string& asset);
