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

static void PackTranslatedClips(PackagePart& part) {
  const auto questions = MakeContentRows(ReadCurriculum("content/questions", CurriculumProduct::Tables)).questions;
  const std::string placement = "AssessmentExplanationTables";
  for (const LanguageVoice& voice : nonEnglishVoices) {
    const NamedTexts texts = ReadTerms(FilesOfLocale(std::string(voice.locale)));
    SpeechClips clips = QuestionClips(CurriculumProduct::Tables, questions, [&](const std::string& text) {
      static const Pattern letter(R"(\p{L})");
      if (!letter.IsFoundIn(text)) return SumInWords(text, voice.locale);
      const auto hint = texts.find(text);  // the voice can't read English, so it gets the translated hint
      return hint == texts.end() ? std::string() : hint->second;
    });
    clips["TTS/" + placement] = texts.at("label" + placement);
    for (const auto& [key, spoken] : clips) part.AddSpokenClip(LocalizedClipName(voice.locale, key), spoken);
  }
}
CONTENT_KIND(PackTranslatedClips, "translatedClips", "content/questions/tables.txt", "content/texts",
             "src/localisation/Voices.h")
