#include "Speech.h"

#include <fmt/format.h>

#include "Speaker.h"
#include "tools/content/ContentKind.h"
#include "tools/content/LineReader.h"

namespace fs = std::filesystem;

static void PackPrompts(PackagePart& part) {
  for (auto& prompt : ReadNamedLines(LinesOf(FilesBelow("content/speech", ".txt"))))
    part.AddClip(prompt.name, prompt.text);
}
CONTENT_KIND(PackPrompts, "prompts", "content/speech")

void PackSpeech(PackagePart& part, const SpeechClips& clips) {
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
    fs::create_directories((part.folder / key).parent_path());
    fs::create_hard_link(part.folder / files[text], part.folder / (key + ".mp3"));
    part.Keep(key + ".mp3");
  }
}
