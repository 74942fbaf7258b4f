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

static std::filesystem::path ClipOf(const std::filesystem::path& content, const std::filesystem::path& name) {
  // Clips for lessons have a folder of their own.
  for (const char* folder : {"speech/CEA", "speech/CEA/KelvraCreator"})
    if (Files::Exists(content / folder / name)) return content / folder / name;
  // The words of the spelling app are in the catalogue, which has lines such as "sound key file name".
  const std::string listing = Files::Read(content / "speech/listing").value_or("");
  const std::string key = "\tTTS/KelvraSpell/" + name.stem().string() + "\t";
  const size_t found = listing.find(key), start = found + key.size();
  return found == std::string::npos ? "" : content / listing.substr(start, listing.find('\t', start) - start);
}

// Looks for the clip in the list of all texts, which has lines such as "CEA/1001001_question file text".
static bool CanBeSpoken(const std::filesystem::path& content, const std::string& clip) {
  const std::string list = Files::Read(content / "speech/texts").value_or(""), name = "/" + clip;
  for (size_t line = 0; line < list.size(); line = std::min(list.find('\n', line), list.size()) + 1) {
    if (std::string_view(list).substr(line, list.find('\t', line) - line).ends_with(name)) return true;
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
  if (std::filesystem::path clip = ClipOf(options.content, name); Files::Exists(clip)) return clip;
  if (!CanBeSpoken(options.content, name.stem())) return "";
  const ScopedSpeakerSlot speaker;
  if (!Files::Exists(ClipOf(options.content, name))) options.speak(name.stem());
  return ClipOf(options.content, name);
}

std::optional<Answer> AnswerFile(const Request& request, const Options& options) {
  if (request.method != "GET" || !request.path.starts_with('/')) return std::nullopt;
  const std::string name = request.path.substr(1) + (request.path.ends_with('/') ? "index.html" : "");
  std::optional<std::filesystem::path> file = Files::ResolveInFolder(options.site, name);
  // The app asks for its clips in folders by voice, as a storage bucket has them. Here, the file name is enough.
  if (name.ends_with(".mp3")) file = FindOrSpeakClip(options, std::filesystem::path(name).filename());
  if (!file || !std::filesystem::is_regular_file(*file)) return std::nullopt;
  auto content = Files::Read(*file);
  if (!content) return std::nullopt;
  Answer answer{200, std::move(*content), ContentTypeOf(*file)};
  // If the address has a version, its content never changes, so browsers can keep it.
  if (!request.query.empty()) answer.headers = {{"Cache-Control", "max-age=31536000, immutable"}};
  return answer;
}

}  // namespace Services
