// Makes the packaged catalogue from content/ and the layout files in src/.
#include <fmt/format.h>

#include <exception>
#include <filesystem>
#include <set>

#include "BuildContent.h"
#include "sheet/Sheet.h"
#include "sound/Speech.h"

namespace fs = std::filesystem;

static constexpr char help[] = R"(Run it in the project's folder.
  content-builder OUT                       makes the packaged catalogue; what has not changed stays as it is
  content-builder OUT --no-speech           without the spoken clips
  content-builder OUT --first-days PRODUCT  with those that a child hears first. 4: they can't all be spoken
  content-builder OUT --speak-all PRODUCT   only speaks what is missing, beginning with this product
  content-builder OUT --speak NAME          only speaks this clip, such as 1001001_question
  content-builder --sheet FILE              prints a file of questions or lessons as a sheet for a second reader
  content-builder --compare FILE SHEET      lists where the answers on the filled sheet differ from the file's
)";

// Exit codes
constexpr int foundDifferences = 1;
constexpr int wrongArguments = 2;
constexpr int contentRefused = 3;  // `test` can still play chosen questions and lessons
constexpr int speechMissing = 4;   // `run` can still open the app

static int Compare(const std::string& file, const std::string& sheet) {
  std::vector<SheetTask> tasks = TasksOfFile(file);
  std::vector<std::string> differences = CompareSheet(tasks, ReadSource(sheet));
  for (const std::string& difference : differences) fmt::print("{}\n", difference);
  fmt::print("{} of {} answers differ\n", differences.size(), tasks.size());
  return differences.empty() ? 0 : foundDifferences;
}

static int SpeakFirstDaysOf(const std::string& product, const fs::path& speech) {
  try {
    SpeakFirstDays(speech, product);
    return 0;
  } catch (const std::exception& problem) {
    fmt::print(stderr, "{}\n", problem.what());
    return speechMissing;
  }
}

// Throws if the builder is older than its source code. It would build wrong content and mark it as up to date.
static void RequireThatIAmUpToDate() {
  const auto mine = fs::last_write_time("/proc/self/exe");
  for (const fs::path& file : FilesBelow("tools/content", ".cpp") + FilesBelow("tools/content", ".h"))
    if (fs::last_write_time(file) > mine)
      throw std::runtime_error(fmt::format("content-builder is older than {}. Build it first.", file.string()));
}

static int RefuseArguments() {
  fmt::print(stderr, "{}", help);
  return wrongArguments;
}

// Runs a command that only reads files.
static int RunReader(const std::string& command, const std::vector<std::string>& files) {
  const bool isHelp = command == "--help" || command == "-h";
  if (isHelp && files.empty()) {
    fmt::print("{}", help);
    return 0;
  }
  if (command == "--sheet" && files.size() == 1) {
    fmt::print("{}", PrintSheet(TasksOfFile(files[0])));
    return 0;
  }
  if (command == "--compare" && files.size() == 2) return Compare(/*file=*/files[0], /*sheet=*/files[1]);
  return RefuseArguments();
}

// Makes the catalogue in the folder, or only speaks clips for it. `value` is the product or clip that follows the
// option.
static int RunBuilder(const fs::path& folder, const std::string& option, const std::string& value) {
  const fs::path speech = folder / "speech";
  if (option == "--speak-all") {
    SpeakAll(speech, /*firstProduct=*/value);
    return 0;
  }
  if (option == "--speak") {
    SpeakClip(speech, /*name=*/value);
    return 0;
  }

  RequireThatIAmUpToDate();
  const std::string refused = BuildContent(folder, /*withSpeech=*/option != "--no-speech");
  fmt::print(stderr, "{}", refused);
  if (!refused.empty()) return contentRefused;
  if (option == "--first-days") return SpeakFirstDaysOf(/*product=*/value, speech);
  if (option.empty()) SpeakAll(speech);
  return 0;
}

static int Run(const std::vector<std::string>& arguments) {
  if (arguments.empty()) return RefuseArguments();
  const std::string& first = arguments[0];
  if (first.starts_with("-")) return RunReader(/*command=*/first, {arguments.begin() + 1, arguments.end()});

  static const std::set<std::string> optionsWithValue = {"--first-days", "--speak-all", "--speak"};
  const std::string option = arguments.size() > 1 ? arguments[1] : "";
  const std::string value = arguments.size() > 2 ? arguments[2] : "";
  const bool isUnderstood = arguments.size() == 1 || (arguments.size() == 2 && option == "--no-speech") ||
                            (arguments.size() == 3 && optionsWithValue.contains(option));
  return isUnderstood ? RunBuilder(/*folder=*/first, option, value) : RefuseArguments();
}

int main(int count, char** arguments) {
  try {
    return Run({arguments + 1, arguments + count});
  } catch (const std::exception& problem) {
    fmt::print(stderr, "{}\n", problem.what());
    return 1;
  }
}
