#include "Speech.h"

#include <fmt/format.h>

#include <charconv>
#include <map>
#include <ranges>

#include "Speaker.h"
#include "engine/values/Chars.h"
#include "engine/values/Pattern.h"
#include "localisation/Voices.h"
#include "tools/content/ContentKind.h"
#include "tools/content/LineReader.h"

namespace fs = std::filesystem;

static void PackPrompts(PackagePart& part) {
  for (auto& prompt : ReadNamedLines(LinesOf(FilesBelow("content/speech", ".txt"))))
    part.AddClip(prompt.name, prompt.text);
}
CONTENT_KIND(PackPrompts, "prompts", "content/speech")

// --- The list of clips

static constexpr const char* textsFile = "texts";  // lines of "key file text", separated by tabs

static std::string_view VoiceOfClip(const std::string& key) {
  for (const LanguageVoice& voice : nonEnglishVoices)
    if (key.ends_with(voice.locale)) return voice.name;
  return englishVoice;
}

static Speaker OurSpeaker() { return Speaker(LinesOf({"content/speech/pronunciation.list"})); }

static bool StandsOutsideCatalogue(const std::string& key) { return key.starts_with("CEA/"); }

// Leaves correct links alone, because the app may be running. Hard links would become copies in an installed app.
static void LinkClip(const fs::path& folder, const std::string& key, const std::string& file) {
  const fs::path link = folder / (key + ".mp3"), target = (folder / file).lexically_relative(link.parent_path());
  std::error_code isMissing;
  if (fs::read_symlink(link, isMissing) == target) return;
  fs::create_directories(link.parent_path());
  fs::remove(link);
  fs::create_symlink(target, link);
}

void PackSpeech(PackagePart& part, const SpeechClips& clips) {
  const Speaker speaker = OurSpeaker();
  std::string texts;
  for (auto& [key, text] : clips) {
    const std::string file = fmt::format("clips/{:016x}.mp3", speaker.FingerprintOf(text, VoiceOfClip(key)));
    texts += fmt::format("{}\t{}\t{}\n", key, file, text);
    part.Keep(file);
    if (StandsOutsideCatalogue(key)) {
      LinkClip(part.folder, key, file);
      part.Keep(key + ".mp3");
    } else {
      part.List("sound", key, file);
    }
  }
  part.Write(textsFile, texts);
}

// --- The order of speaking

// Keys of question clips begin with the concept's ID, and keys of lesson clips end with the product's ID.
static bool IsOfProduct(const std::string& key, const std::string& product) {
  static const std::pair<const char*, Pattern> keysOfProducts[] = {
      {"maths", Pattern(R"(^CEA/(1\d{6}_|.*_1$))")},
      {"english", Pattern(R"(^CEA/(2\d{6}_|.*_2$))")},
      {"tables", Pattern(R"(^CEA/(\d{4,6}_|.*_3$))")},
      {"spell", Pattern(R"(^TTS/KelvraSpell/|^CEA/.*_4$)")},
  };
  for (auto& [name, keys] : keysOfProducts)
    if (keys.IsFoundIn(key)) return name == product;
  return true;  // all products use it
}

// Returns when a clip is needed, from 0 for the first. Children of any age begin with the placement test, which asks
// question 10 or 11 of some concepts, and then practise from question 11 on. Lessons and their questions come some days
// later. Clips that belong to no question, such as single words, are short, so they come first.
static int RoundOf(const std::string& key) {
  static const Pattern question(R"(^.*/\d+(\d\d\d)_[a-z]+[A-Z]?(?:_[a-z]+-[A-Z]+)?$)"), lesson(R"(/eng_)");
  if (lesson.IsFoundIn(key)) return 10;
  const auto found = question.Find(key);
  if (!found) return 0;
  const std::string& digits = (*found)[1];
  int number = 0;
  std::from_chars(digits.data(), digits.data() + digits.size(), number);
  return number < 10 ? 10 + number : number - 10;
}
static constexpr int roundsOfFirstDays = 3;

// --- Speaking

namespace {
struct ListedClip {
  std::string key, file, text;
};
using ListedClips = std::vector<ListedClip>;
}  // namespace

static ListedClips ClipsIn(const fs::path& folder, const std::string& name = "") {
  ListedClips clips;
  for (const std::string& line : Chars::Split(ReadSource(folder / textsFile), "\n"))
    if (line.contains(name))
      if (auto fields = Chars::Split(line, "\t"); fields.size() == 3)
        clips.push_back({fields[0], fields[1], fields[2]});
  return clips;
}

static void SpeakMissing(const fs::path& folder, const ListedClips& clips) {
  std::set<std::string> seen;
  std::vector<SpeechJob> jobs;
  for (const ListedClip& clip : clips)
    if (seen.insert(clip.file).second) jobs.push_back({clip.text, folder / clip.file, VoiceOfClip(clip.key)});
  OurSpeaker().SpeakMissing(jobs);
}

void SpeakFirstDays(const fs::path& folder, const std::string& product) {
  ListedClips clips = ClipsIn(folder);
  std::erase_if(clips, [&](const ListedClip& clip) {
    return !IsOfProduct(clip.key, product) || RoundOf(clip.key) >= roundsOfFirstDays;
  });
  SpeakMissing(folder, clips);
}

void SpeakAll(const fs::path& folder, const std::string& firstProduct) {
  std::multimap<std::pair<bool, int>, ListedClip> inOrder;  // clips with equal keys stay in the order of the list
  for (const ListedClip& clip : ClipsIn(folder))
    inOrder.emplace(std::pair(!IsOfProduct(clip.key, firstProduct), RoundOf(clip.key)), clip);
  const auto clips = std::views::values(inOrder);
  SpeakMissing(folder, {clips.begin(), clips.end()});
}

void SpeakClip(const fs::path& folder, const std::string& name) {
  ListedClips clips = ClipsIn(folder, name);
  std::erase_if(clips, [&](const ListedClip& clip) { return !clip.key.ends_with("/" + name); });
  SpeakMissing(folder, clips);
}
