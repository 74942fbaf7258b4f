#include "Speech.h"

#include <fmt/format.h>

#include <map>
#include <ranges>

#include "Speaker.h"
#include "engine/values/Chars.h"
#include "engine/values/Pattern.h"
#include "localisation/Voices.h"
#include "tools/content/ContentKind.h"
#include "tools/content/LineReader.h"
#include "tools/content/curriculum/Curriculum.h"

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

static bool IsOutsideCatalogue(const std::string& key) { return key.starts_with("CEA/"); }

// Leaves correct links alone, because the app may be running. Hard links would become copies in an installed app.
static void LinkClip(const fs::path& folder, const std::string& key, const std::string& file) {
  const fs::path link = folder / (key + ".mp3");
  const fs::path target = (folder / file).lexically_relative(link.parent_path());
  std::error_code ignored;  // the link may be missing
  const bool isCorrect = fs::read_symlink(link, ignored) == target;
  if (isCorrect) return;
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
    if (IsOutsideCatalogue(key)) {
      LinkClip(part.folder, key, file);
      part.Keep(key + ".mp3");
    } else {
      part.List("sound", key, file);
    }
  }
  part.Write(textsFile, texts);
}

// --- The order of speaking

// Returns true if the product uses the clip, perhaps together with all others.
static bool IsOfProduct(const std::string& key, const std::string& product) {
  struct ProductKeys {
    const char* name;
    CurriculumProduct id;
    Pattern ofQuestions;
  };
  static const ProductKeys products[] = {
      {"maths", CurriculumProduct::Maths, Pattern(R"(^CEA/1\d{6}_)")},           // CEA/1001010_question
      {"english", CurriculumProduct::English, Pattern(R"(^CEA/2\d{6}_)")},       // CEA/2001010_question
      {"tables", CurriculumProduct::Tables, Pattern(R"(^CEA/\d{4,6}_)")},        // CEA/7010_question
      {"spell", CurriculumProduct::Spelling, Pattern(R"(^TTS/KelvraSpell/)")}};  // TTS/KelvraSpell/because
  for (const auto& [name, id, ofQuestions] : products) {
    const bool isOfLesson = key.starts_with("CEA/") && key.ends_with(fmt::format("_{}", int(id)));
    if (isOfLesson || ofQuestions.IsFoundIn(key)) return name == product;
  }
  return true;  // all products use it
}

static constexpr int roundsOfFirstDays = 1;

// Returns the numbers of the questions with which most children begin, in descending order.
static std::vector<int> FirstNumbers(const std::string& key) {
  if (IsOfProduct(key, "tables")) return {20, 13, 1};
  if (IsOfProduct(key, "spell")) return {20, 1};  // the placement test asks a concept's last word
  return {16, 11, 10};  // the placement test asks 10 or 11, and practice begins at 11 or 16, or at 1 for the youngest
}

// Returns when a clip is needed, from 0 for the first. Lessons come later, because there are too many to wait for.
// Clips that belong to no question, such as single words, are short, so they come first.
static int RoundOf(const std::string& key) {
  static const Pattern question(R"(^.*/\d+(\d\d\d)_[a-z]+[A-Z]?(?:_[a-z]+-[A-Z]+)?$)");
  static const Pattern lesson(R"(/eng_)");
  constexpr int roundOfLessons = roundsOfFirstDays;
  if (lesson.IsFoundIn(key)) return roundOfLessons;
  const auto found = question.Find(key);
  if (!found) return 0;
  const int number = std::stoi((*found)[1]);
  for (int start : FirstNumbers(key)) {
    if (number >= start) return number - start;
  }
  return roundOfLessons;  // mostly needed after the concept's lesson
}

// --- Speaking

namespace {
struct ListedClip {
  std::string key, file, text;
};
using ListedClips = std::vector<ListedClip>;
}  // namespace

// With a name, returns only the clips whose line contains it.
static ListedClips ClipsIn(const fs::path& folder, const std::string& name = "") {
  ListedClips clips;
  for (const std::string& line : Chars::Split(ReadSource(folder / textsFile), "\n")) {
    if (!line.contains(name)) continue;  // quicker than splitting all lines
    const auto fields = Chars::Split(line, "\t");
    if (fields.size() != 3) continue;  // the empty line at the end; texts have no tabs, because Wishes replaces them
    clips.push_back({.key = fields[0], .file = fields[1], .text = fields[2]});
  }
  return clips;
}

static void SpeakMissing(const fs::path& folder, const ListedClips& clips) {
  std::set<std::string> files;
  std::vector<SpeechJob> jobs;
  for (const ListedClip& clip : clips) {
    const bool isNewFile = files.insert(clip.file).second;
    if (isNewFile) jobs.push_back({clip.text, folder / clip.file, VoiceOfClip(clip.key)});
  }
  OurSpeaker().SpeakMissing(jobs);
}

void SpeakFirstDays(const fs::path& folder, const std::string& product) {
  ListedClips clips = ClipsIn(folder);
  std::erase_if(clips, [&](const ListedClip& clip) {
    const bool isNeeded = IsOfProduct(clip.key, product) && RoundOf(clip.key) < roundsOfFirstDays;
    return !isNeeded;
  });
  SpeakMissing(folder, clips);
}

void SpeakAll(const fs::path& folder, const std::string& firstProduct) {
  std::multimap<std::pair<bool, int>, ListedClip> inOrder;  // clips with equal keys stay in the order of the list
  for (const ListedClip& clip : ClipsIn(folder)) {
    const bool isOfOtherProduct = !IsOfProduct(clip.key, firstProduct);
    inOrder.emplace(std::pair(isOfOtherProduct, RoundOf(clip.key)), clip);
  }
  const auto clips = std::views::values(inOrder);
  SpeakMissing(folder, {clips.begin(), clips.end()});
}

void SpeakClip(const fs::path& folder, const std::string& name) {
  ListedClips clips = ClipsIn(folder, name);
  std::erase_if(clips, [&](const ListedClip& clip) { return !clip.key.ends_with("/" + name); });
  SpeakMissing(folder, clips);
}
