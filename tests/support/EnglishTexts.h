// The app's texts in British English, straight from content/texts. AppDriver sets them up.
#pragma once

#include <optional>
#include <string>

void UseEnglishTexts();

// A file of content/texts as the packaged catalogue has it. What a language lacks comes from en-GB.
std::optional<std::string> ReadTextsFolder(const std::string& asset);
