#include "Speech.h"

#include <fmt/format.h>

#include <algorithm>

#include "Speaker.h"
#include "SpokenText.h"
#include "Texts.h"
#include "engine/values/Pattern.h"

namespace fs = std::filesystem;

namespace {

using SpeechClips = std::map<std::string, std::string>;

void AddClip(SpeechClips& clips, const std::string& key, const std::string& text) {
  std::string spoken = SpokenText(text);
  if (!spoken.empty()) clips[key] = spoken;
}

// Without pictures, labels and spoken examples.
std::string ReadAloud(const std::string& text) {
  static const Pattern hidden("#.*? |§.*§|@.*@");
  return hidden.Replace(text, "");
}

void AddQuestionText(SpeechClips& clips, const std::string& key, const std::string& question) {
  static const Pattern bar(R"(\|)"), example("@(.*)@");
  auto parts = bar.Split(ReadAloud(question));
  for (size_t i = 0; i < parts.size(); i++)
    AddClip(clips, key + "_question" + (parts.size() > 1 ? std::string(1, char('A' + i)) : ""), parts[i]);
  if (auto found = example.Find(question)) AddClip(clips, key + "_example", (*found)[1]);
}

void AddSpellingText(SpeechClips& clips, const std::string& folder, const Question& row) {
  static const Pattern leftOut("[ '’]"), afterBar(R"(\|.*)");
  std::string word = row.question, key = folder + std::to_string(row.id);
  std::ranges::transform(word, word.begin(), [](unsigned char c) { return std::tolower(c); });
  AddClip(clips, folder + leftOut.Replace(word, ""), row.question);
  AddClip(clips, key + "_question", afterBar.Replace(row.b, ""));
  if (row.d.find_first_of("#@") == row.d.npos && !row.d.contains("§")) AddClip(clips, key + "_example", row.d);
}

SpeechClips AllClips() {
  SpeechClips clips;
  for (auto& [key, text] : ReadNamedTexts(ReadSource("content/speech/prompts.txt"))) AddClip(clips, key, text);
  for (auto product :
       {CurriculumProduct::Maths, CurriculumProduct::English, CurriculumProduct::Tables, CurriculumProduct::Spelling})
    clips.merge(QuestionClips(product, MakeContentRows(ReadCurriculum("content/questions", product)).questions));
  return clips;
}

}  // namespace

SpeechClips QuestionClips(CurriculumProduct product, const std::vector<Question>& questions) {
  bool isSpelling = product == CurriculumProduct::Spelling;
  std::string folder = isSpelling ? "TTS/KelvraSpell/" : "CEA/";
  SpeechClips clips;
  for (const Question& row : questions) {
    std::string key = folder + std::to_string(row.id);
    if (isSpelling) AddSpellingText(clips, folder, row);
    else AddQuestionText(clips, key, row.question);
    AddClip(clips, key + "_hint", ReadAloud(row.hint));
  }
  return clips;
}

void PackSpeech(PackagePart& part) {
  SpeechClips clips = AllClips();
  std::map<std::string, fs::path> files;  // by text: many questions share a hint
  std::vector<SpeechJob> missing;
  fs::create_directories(part.folder / "clips");
  for (auto& [key, text] : clips) {
    fs::path& file = files[text];
    if (!file.empty()) continue;
    file = fmt::format("clips/{:016x}.mp3", Fingerprint(text));
    part.Keep(file);
    if (!fs::exists(part.folder / file)) missing.push_back({text, part.folder / file});
  }
  std::printf("Speaking %zu of %zu texts\n", missing.size(), files.size());
  SpeakAll(missing);

  fs::remove_all(part.folder / "CEA");
  fs::create_directories(part.folder / "CEA");
  for (auto& [key, text] : clips) {
    if (!key.starts_with("CEA/")) {
      part.List("sound", key, files[text]);
      continue;
    }
    fs::create_hard_link(part.folder / files[text], part.folder / (key + ".mp3"));
    part.Keep(key + ".mp3");
  }
}
