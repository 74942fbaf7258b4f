// Lists the clips for the times tables in other languages.
#include "TranslatedClips.h"

#include <array>
#include <map>

#include "QuestionClips.h"
#include "engine/values/Chars.h"
#include "engine/values/Pattern.h"
#include "localisation/Voices.h"
#include "tools/content/ContentKind.h"
#include "tools/content/Texts.h"

std::string SumInWords(std::string sum, std::string_view locale) {
  static constexpr std::array signs = {"×", "÷", "+", "−", "=", "<", ">", "…", "?"};
  static const std::map<std::string_view, std::array<std::string_view, signs.size()>> wordsOfLanguages = {
      {"es-ES", {"por", "entre", "más", "menos", "es igual a", "es menor que", "es mayor que", "hueco", "qué número"}},
      {"pt-BR",
       {"vezes", "dividido por", "mais", "menos", "é igual a", "é menor que", "é maior que", "lacuna", "que número"}}};
  if (locale == "pt-BR") {  // "vez" is feminine
    static const Pattern once(R"(\b1 ×)");
    static const Pattern twice(R"(\b2 ×)");
    sum = once.Replace(sum, "uma vez");
    sum = twice.Replace(sum, "duas vezes");
  }

  const auto& words = wordsOfLanguages.at(locale);
  for (size_t i = 0; i < signs.size(); ++i) sum = Chars::ReplaceAll(sum, signs[i], words[i]);
  return sum;
}

// Returns what the voice says for a sum or a hint. It can't read English, so it's silent if nobody has translated the
// hint yet.
static std::string TranslatedSpeech(const std::string& sumOrHint, std::string_view locale, const NamedTexts& texts) {
  static const Pattern letter(R"(\p{L})");
  const bool isSum = !letter.IsFoundIn(sumOrHint);
  if (isSum) return SumInWords(sumOrHint, locale);

  const auto translatedHint = texts.find(sumOrHint);
  return translatedHint == texts.end() ? "" : translatedHint->second;
}

static void PackTranslatedClips(PackagePart& part) {
  const auto questions = MakeContentRows(ReadCurriculum("content/questions", CurriculumProduct::Tables)).questions;
  const std::string placement = "AssessmentExplanationTables";
  for (const LanguageVoice& voice : nonEnglishVoices) {
    const NamedTexts texts = ReadTerms(FilesOfLocale(std::string(voice.locale)));
    const auto speak = [&](const std::string& text) { return TranslatedSpeech(text, voice.locale, texts); };
    SpeechClips clips = QuestionClips(CurriculumProduct::Tables, questions, speak);
    clips["TTS/" + placement] = texts.at("label" + placement);
    for (const auto& [key, spoken] : clips) part.AddSpokenClip(LocalizedClipName(voice.locale, key), spoken);
  }
}
CONTENT_KIND(PackTranslatedClips, "translatedClips", "content/questions/tables.txt", "content/texts",
             "src/localisation/Voices.h")
