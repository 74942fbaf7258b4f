#include "Tunes.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <fstream>
#include <map>
#include <optional>

#include "Band.h"
#include "Mp3.h"
#include "engine/values/Pattern.h"
#include "tools/content/ContentKind.h"

namespace fs = std::filesystem;

namespace {

constexpr char wayOfPlaying[] = "band 1";  // if changed, all tunes are rendered again

struct Tune {
  std::string name;
  SourceLines lines;

  std::string Text() const {
    std::string text;
    for (const SourceLine& line : lines) text += line.text + "\n";
    return text;
  }
};

std::vector<Tune> TunesIn(const fs::path& file) {
  std::vector<Tune> tunes;
  for (SourceLine line : LinesOf({file})) {
    const bool isComment = line.text.starts_with('%') && !line.text.starts_with("%%");
    if (isComment) continue;
    if (line.text.starts_with("X:")) {
      tunes.emplace_back();
      line.text = "X:1";  // the tune's number mustn't change its fingerprint
    }
    if (tunes.empty()) line.Refuse("a tune must begin with X:");
    if (line.text.starts_with("T:") && tunes.back().name.empty()) tunes.back().name = Trimmed(line.text.substr(2));
    tunes.back().lines.push_back(line);
  }
  return tunes;
}

void RunAbc2Midi(const fs::path& abc, const fs::path& midi, const fs::path& messages) {
  posix_spawn_file_actions_t actions;
  posix_spawn_file_actions_init(&actions);
  posix_spawn_file_actions_addopen(&actions, STDOUT_FILENO, messages.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0644);
  const char* arguments[] = {"abc2midi", abc.c_str(), "-o", midi.c_str(), nullptr};
  pid_t child = 0;
  const int error = posix_spawnp(&child, arguments[0], &actions, nullptr, const_cast<char**>(arguments), environ);
  posix_spawn_file_actions_destroy(&actions);
  const bool hasRun = error == 0 && waitpid(child, nullptr, 0) >= 0;
  if (!hasRun) throw std::runtime_error("cannot run abc2midi");
}

// Throws if the tune has mistakes, which abc2midi only mentions in its output: it makes a file all the same.
std::string MidiOf(const Tune& tune, const fs::path& folder) {
  // "(?|" gives the groups of both alternatives the same numbers.
  static const Pattern fault(R"((?|Error in line-char (\d+)-\d+ : (.*)|line-char (\d+)-\d+ : (Ignoring .*)))");
  const fs::path abc = folder / "tune.abc";
  const fs::path midi = folder / "tune.mid";
  const fs::path messages = folder / "tune.log";
  fs::create_directories(folder);
  fs::remove(midi);
  std::ofstream(abc) << tune.Text();
  RunAbc2Midi(abc, midi, messages);

  const auto found = fault.Find(ReadSource(messages));
  if (found) {
    const size_t number = std::stoul((*found)[1]);
    const std::string problem = (*found)[2];
    const size_t lineNumber = std::clamp<size_t>(number, 1, tune.lines.size());
    tune.lines[lineNumber - 1].Refuse(problem);
  }
  if (!fs::exists(midi)) throw std::runtime_error("the tune needs notes below a line that begins with K:");
  return ReadSource(midi);
}

class TunePacker {
 public:
  explicit TunePacker(PackagePart& part) : part(part) {}

  void Add(const Tune& tune, const fs::path& keyFolder) {
    if (tune.name.empty()) throw std::runtime_error("the tune needs a name, in a line that begins with T:");
    const std::string key = (keyFolder / tune.name).lexically_normal();
    const auto [first, isNew] = places.emplace(key, tune.lines.front().Place());
    if (!isNew) throw std::runtime_error(fmt::format("the tune \"{}\" is already in {}", key, first->second));

    const std::string file = fmt::format("{:016x}.mp3", Fingerprint(tune.Text(), Fingerprint(wayOfPlaying)));
    std::error_code noFile;
    const bool isEmpty = fs::file_size(part.folder / file, noFile) == 0;  // as it can be after a power cut
    if (noFile || isEmpty) Render(tune, part.folder / file);
    part.List("sound", key, file);
  }

 private:
  PackagePart& part;
  std::map<std::string, std::string> places;
  std::optional<Band> band;  // takes seconds to load

  void Render(const Tune& tune, const fs::path& file) {
    std::string midi = MidiOf(tune, part.folder);
    if (!band) band.emplace();
    WriteMp3(file, band->Play(midi), Band::samplesPerSecond, {.kilobits = 80});
  }
};

}  // namespace

void PackTunesOf(PackagePart& part, const fs::path& folder) {
  TunePacker packer(part);
  Problems problems;
  for (const fs::path& file : FilesBelow(folder, ".abc"))
    for (const Tune& tune : TunesIn(file))
      problems.Try(tune.lines.front().Place(),
                   [&] { packer.Add(tune, file.lexically_relative(folder).parent_path()); });
  problems.ThrowIfAny();
}

static void PackTunes(PackagePart& part) { PackTunesOf(part, "content/sounds"); }
CONTENT_KIND(PackTunes, "tunes", "content/sounds")
