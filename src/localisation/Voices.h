// Who reads texts aloud. A language without a voice is shown without speakers: to its texts, that of another would be
// noise. The content builder, which links only the engine, reads this header too.
#pragma once

#include <algorithm>
#include <string>
#include <string_view>

struct LanguageVoice {
  std::string_view locale, name;  // as espeak-ng calls it
};

// English has a voice of its own. Of Chinese, none is understood well.
inline constexpr LanguageVoice otherVoices[] = {{"es-ES", "es"}, {"pt-BR", "pt-br"}};

inline bool HasOtherVoice(std::string_view locale) {
  return std::ranges::count(otherVoices, locale, &LanguageVoice::locale) > 0;
}

// The clip that says the same in this language: "7003_question", "7003_question_es-ES".
inline std::string ClipIn(std::string_view locale, const std::string& englishClip) {
  return HasOtherVoice(locale) ? englishClip + "_" + std::string(locale) : englishClip;
}
