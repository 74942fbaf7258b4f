#include "services/Site.h"

#include <map>
#include <semaphore>

namespace Services {

static std::string ContentTypeOf(const std::filesystem::path& file) {
  static const std::map<std::string, std::string> types = {{".html", "text/html; charset=utf-8"},
                                                           {".js", "text/javascript"},
                                                           {".css", "text/css"},
                                                           {".json", "application/json"},
                                                           {".webmanifest", "application/manifest+json"},
                                                           {".wasm", "application/wasm"},
                                                           {".svg", "image/svg+xml"},
                                                           {".png", "image/png"},
                                                           {".mp3", "audio/mpeg"}};
  auto found = types.find(file.extension());
  return found == types.end() ? "application/octet-stream" : found->second;
}

// Returns the file that the catalogue lists for this sound, or "" if there's none. The catalogue has lines such as
// "sound key file name", separated by tabs.
static std::string FileInCatalogue(const std::filesystem::path& content, const std::string& key) {
  const std::string listing = Files::Read(content / "speech/listing").value_or("");
  const std::string keyColumn = "\t" + key + "\t";
  const size_t keyStart = listing.find(keyColumn);
  if (keyStart == std::string::npos) return "";
  const size_t fileStart = keyStart + keyColumn.size();
  const size_t fileEnd = listing.find('\t', fileStart);
  return listing.substr(fileStart, fileEnd - fileStart);
}

static std::filesystem::path ClipOf(const std::filesystem::path& content, const std::filesystem::path& name) {
  // Clips for lessons have a folder of their own.
  for (const char* folder : {"speech/CEA", "speech/CEA/KelvraCreator"}) {
    const std::filesystem::path clip = content / folder / name;
    if (Files::Exists(clip)) return clip;
  }
  // The words of the spelling app are in the catalogue instead.
  const std::string file = FileInCatalogue(content, "TTS/KelvraSpell/" + name.stem().string());
  return file.empty() ? std::filesystem::path() : content / file;
}

// Looks for the clip in the list of all texts, which has lines such as "CEA/1001001_question file text".
static bool CanBeSpoken(const std::filesystem::path& content, const std::string& clip) {
  const std::string list = Files::Read(content / "speech/texts").value_or("");
  const std::string name = "/" + clip;
  size_t lineStart = 0;
  while (lineStart < list.size()) {
    const std::string_view key = std::string_view(list).substr(lineStart, list.find('\t', lineStart) - lineStart);
    if (key.ends_with(name)) return true;
    const size_t lineEnd = std::min(list.find('\n', lineStart), list.size());
    lineStart = lineEnd + 1;
  }
  return false;
}

// Limits how many clips are spoken at the same time. Each needs a process of its own, and any web site could ask for
// many clips, by using them as pictures.
struct ScopedSpeakerSlot {
  static inline std::counting_semaphore<> free{3};
  ScopedSpeakerSlot() { free.acquire(); }
  ScopedSpeakerSlot(const ScopedSpeakerSlot&) = delete;
  ~ScopedSpeakerSlot() { free.release(); }
};

static std::filesystem::path FindOrSpeakClip(const Options& options, const std::filesystem::path& name) {
  const std::filesystem::path clip = ClipOf(options.content, name);
  if (Files::Exists(clip)) return clip;
  if (!CanBeSpoken(options.content, name.stem())) return "";

  const ScopedSpeakerSlot speaker;
  // Another request may have had the same clip spoken while this one waited.
  const std::filesystem::path clipByNow = ClipOf(options.content, name);
  if (Files::Exists(clipByNow)) return clipByNow;
  options.speak(name.stem());
  return ClipOf(options.content, name);
}

std::optional<Answer> AnswerFile(const Request& request, const Options& options) {
  if (request.method != "GET" || !request.path.starts_with('/')) return std::nullopt;
  const bool isFolder = request.path.ends_with('/');
  const std::string name = request.path.substr(1) + (isFolder ? "index.html" : "");
  // The app asks for its clips in folders by voice, as a storage bucket has them. Here, the file name is enough.
  const bool isClip = name.ends_with(".mp3");
  const std::optional<std::filesystem::path> file =
      isClip ? FindOrSpeakClip(options, std::filesystem::path(name).filename())
             : Files::ResolveInFolder(options.site, name);
  if (!file || !std::filesystem::is_regular_file(*file)) return std::nullopt;

  auto content = Files::Read(*file);
  if (!content) return std::nullopt;
  Answer answer{200, std::move(*content), ContentTypeOf(*file)};
  // If the address has a version, its content never changes, so browsers can keep it.
  const bool hasVersion = !request.query.empty();
  if (hasVersion) answer.headers = {{"Cache-Control", "max-age=31536000, immutable"}};
  return answer;
}

}  // namespace Services
