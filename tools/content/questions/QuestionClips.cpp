#include "QuestionClips.h"

#include <algorithm>

#include "engine/values/Pattern.h"
#include "tools/content/SpokenText.h"

namespace {

// The clips of one product.
struct Clips {
  const Speaking& speak;
  SpeechClips byKey;
};

void AddClip(Clips& clips, const std::string& key, const std::string& text) {
  std::string spoken = clips.speak(text);
  if (!spoken.empty()) clips.byKey[key] = spoken;
}

// Removes pictures, labels and spoken examples.
std::string ReadAloud(const std::string& text) {
  static const Pattern hidden("#.*? |§.*§|@.*@");
  return hidden.Replace(text, "");
}

void AddQuestionText(Clips& clips, const std::string& key, const std::string& question) {
  static const Pattern bar(R"(\|)");
  static const Pattern example("@(.*)@");
  const auto prompts = bar.Split(ReadAloud(question));
  for (size_t i = 0; i < prompts.size(); i++) {
    const std::string letter = prompts.size() > 1 ? std::string(1, char('A' + i)) : "";
    AddClip(clips, key + "_question" + letter, prompts[i]);
  }
  const auto found = example.Find(question);
  if (found) AddClip(clips, key + "_example", (*found)[1]);
}

void AddSpellingText(Clips& clips, const std::string& folder, const Question& row) {
  static const Pattern leftOut("[ '’]");
  static const Pattern afterBar(R"(\|.*)");
  std::string word = row.question;
  std::ranges::transform(word, word.begin(), [](unsigned char letter) { return std::tolower(letter); });
  AddClip(clips, folder + leftOut.Replace(word, ""), row.question);

  const std::string key = folder + std::to_string(row.id);
  const std::string& prompt = row.b;
  const std::string& sentence = row.d;
  const bool hasMarks = sentence.find_first_of("#@") != sentence.npos || sentence.contains("§");
  const bool isSpoken = !hasMarks;  // the marks stand for a picture, a text or a sound
  AddClip(clips, key + "_question", afterBar.Replace(prompt, ""));
  if (isSpoken) AddClip(clips, key + "_example", sentence);
}

}  // namespace

SpeechClips QuestionClips(CurriculumProduct product, const std::vector<Question>& questions) {
  const bool hasWords = product == CurriculumProduct::Spelling || product == CurriculumProduct::English;
  const SpokenSubject subject = hasWords ? SpokenSubject::Words : SpokenSubject::Maths;
  return QuestionClips(product, questions, [&](const std::string& text) { return SpokenText(text, subject); });
}

SpeechClips QuestionClips(CurriculumProduct product, const std::vector<Question>& questions, const Speaking& speak) {
  bool isSpelling = product == CurriculumProduct::Spelling;
  std::string folder = isSpelling ? "TTS/KelvraSpell/" : "CEA/";
  Clips clips{speak};
  for (const Question& row : questions) {
    std::string key = folder + std::to_string(row.id);
    if (isSpelling) AddSpellingText(clips, folder, row);
    else AddQuestionText(clips, key, row.question);
    if (row.question_type == "dictation") AddClip(clips, key + "_answer", row.a.substr(0, row.a.find('|')));
    AddClip(clips, key + "_hint", ReadAloud(row.hint));
  }
  return clips.byKey;
}
