#include "Speech.h"

#include <fmt/format.h>

#include "Speaker.h"
#include "engine/values/Pattern.h"
#include "tools/content/ContentKind.h"
#include "tools/content/LineReader.h"

namespace fs = std::filesystem;

static void PackPrompts(PackagePart& part) {
  for (auto& prompt : ReadNamedLines(LinesOf(FilesBelow("content/speech", ".txt"))))
    part.AddClip(prompt.name, prompt.text);
}
CONTENT_KIND(PackPrompts, "prompts", "content/speech")

static Speaker OurSpeaker() { return Speaker(LinesOf({"content/speech/pronunciation.list"})); }

// By its text: many questions share a hint.
static std::string FileOfText(const Speaker& speaker, const std::string& text) {
  return fmt::format("clips/{:016x}.mp3", speaker.FingerprintOf(text));
}

static bool StandsOutsideCatalogue(const std::string& key) { return key.starts_with("CEA/"); }

void PackSpeech(PackagePart& part, const SpeechClips& clips) {
  Speaker speaker = OurSpeaker();
  for (auto& [key, text] : clips) {
    std::string file = FileOfText(speaker, text);
    part.Keep(file);
    if (StandsOutsideCatalogue(key)) part.Keep(key + ".mp3");
    else part.List("sound", key, file);
  }
}

// The key of a question's clip begins with its concept's id, that of a lesson's ends with its product's.
static bool IsOfAnotherProduct(const std::string& key, const std::string& product) {
  static const std::pair<const char*, Pattern> keysOfProducts[] = {
      {"maths", Pattern(R"(^CEA/(1\d{6}_|.*_1$))")},
      {"english", Pattern(R"(^CEA/(2\d{6}_|.*_2$))")},
      {"tables", Pattern(R"(^CEA/(\d{4,6}_|.*_3$))")},
      {"spell", Pattern(R"(^TTS/KelvraSpell/|^CEA/.*_4$)")},
  };
  for (auto& [name, keys] : keysOfProducts)
    if (keys.Matches(key)) return name != product;
  return false;
}

// The app may be running: a link that is right stays. Hard ones would become copies in an installed app.
static void LinkClip(const fs::path& file, const fs::path& link) {
  std::error_code isMissing;
  if (fs::is_symlink(link) && fs::equivalent(file, link, isMissing)) return;
  fs::remove(link);
  if (!fs::exists(file)) return;
  fs::create_directories(link.parent_path());
  fs::create_symlink(fs::relative(file, link.parent_path()), link);
}

void SpeakMissingClips(const fs::path& folder, const SpeechClips& clips, const std::string& product) {
  Speaker speaker = OurSpeaker();
  std::map<std::string, fs::path> links;  // by key
  std::set<fs::path> seen;
  std::vector<SpeechJob> missing;
  for (auto& [key, text] : clips) {
    fs::path file = folder / FileOfText(speaker, text);
    if (StandsOutsideCatalogue(key)) links[key] = file;
    bool isWanted = product.empty() || !IsOfAnotherProduct(key, product);
    if (isWanted && seen.insert(file).second && !fs::exists(file)) missing.push_back({text, file});
  }
  speaker.SpeakAll(missing);
  for (auto& [key, file] : links) LinkClip(file, folder / (key + ".mp3"));
}
