// The voices that read text aloud. If a language has none, speaker buttons are hidden, because the voice of another
// language would be unintelligible. The content builder uses this header, too, but isn't linked with this folder, so
// everything here is inline.
#pragma once

#include <algorithm>
#include <string>
#include <string_view>

struct LanguageVoice {
  std::string_view locale, name;  // the name in espeak-ng
};

// English isn't listed, because it has a voice of its own. Chinese is missing, because none of its voices is
// intelligible enough.
inline constexpr LanguageVoice nonEnglishVoices[] = {{"es-ES", "es"}, {"pt-BR", "pt-br"}};

inline bool HasNonEnglishVoice(std::string_view locale) {
  return std::ranges::count(nonEnglishVoices, locale, &LanguageVoice::locale) > 0;
}

// Returns the clip with the same words in this language: "7003_question_es-ES" for "7003_question".
inline std::string LocalizedClipName(std::string_view locale, const std::string& englishClip) {
  return HasNonEnglishVoice(locale) ? englishClip + "_" + std::string(locale) : englishClip;
}
