// Makes the packaged catalogue from content/ and the layout files in src/.
#include <fmt/format.h>

#include <exception>
#include <set>

#include "BuildContent.h"
#include "sheet/Sheet.h"
#include "sound/Speech.h"

static constexpr char help[] = R"(Run it in the project's folder.
  content-builder OUT                       makes the packaged catalogue; what has not changed stays as it is
  content-builder OUT --no-speech           without the spoken clips
  content-builder OUT --first-days PRODUCT  with those that a child hears first. 4: they can't all be spoken
  content-builder OUT --speak-all PRODUCT   only speaks what is missing, beginning with this product
  content-builder OUT --speak NAME          only speaks this clip, such as 1001001_question
  content-builder --sheet FILE              prints a file of questions or lessons as a sheet for a second reader
  content-builder --compare FILE SHEET      lists where the answers on the filled sheet differ from the file's
)";

static int Compare(const std::string& file, const std::string& sheet) {
  std::vector<SheetTask> tasks = TasksOfFile(file);
  std::vector<std::string> differences = CompareSheet(tasks, ReadSource(sheet));
  for (const std::string& difference : differences) fmt::print("{}\n", difference);
  fmt::print("{} of {} answers differ\n", differences.size(), tasks.size());
  return differences.empty() ? 0 : 1;
}

// Returns the program's exit code. Missing speech has its own, because the app can still be opened without it.
static int SpeakFirstDaysOf(const std::string& product, const std::filesystem::path& speech) {
  try {
    SpeakFirstDays(speech, product);
    return 0;
  } catch (const std::exception& problem) {
    fmt::print(stderr, "{}\n", problem.what());
    return 4;
  }
}

// Throws if the builder is older than its source code. It would build wrong content and mark it as up to date.
static void RequireThatIAmUpToDate() {
  const auto mine = std::filesystem::last_write_time("/proc/self/exe");
  for (const std::filesystem::path& file : FilesBelow("tools/content", ".cpp") + FilesBelow("tools/content", ".h"))
    if (std::filesystem::last_write_time(file) > mine)
      throw std::runtime_error(fmt::format("content-builder is older than {}. Build it first.", file.string()));
}

static int Make(const std::string& folder, const std::string& option, const std::string& product) {
  RequireThatIAmUpToDate();
  const std::filesystem::path speech = std::filesystem::path(folder) / "speech";
  const std::string refused = BuildContent(folder, option != "--no-speech");
  fmt::print(stderr, "{}", refused);
  if (!refused.empty()) return 3;
  if (option == "--first-days") return SpeakFirstDaysOf(product, speech);
  if (option.empty()) SpeakAll(speech);
  return 0;
}

static int Run(const std::vector<std::string>& words) {
  const std::string first = words.empty() ? "" : words[0];
  const std::string second = words.size() > 1 ? words[1] : "";
  const std::string third = words.size() > 2 ? words[2] : "";
  const bool isHelp = words.size() == 1 && (first == "--help" || first == "-h");
  if (isHelp) {
    fmt::print("{}", help);
    return 0;
  }
  if (words.size() == 3 && first == "--compare") return Compare(second, third);
  if (words.size() == 2 && first == "--sheet") {
    fmt::print("{}", PrintSheet(TasksOfFile(second)));
    return 0;
  }

  const std::set<std::string> optionsWithValue = {"--first-days", "--speak-all", "--speak"};
  const bool isUnderstood = words.size() == 1 || (words.size() == 2 && second == "--no-speech") ||
                            (words.size() == 3 && optionsWithValue.contains(second));
  if (!isUnderstood || first.starts_with("-")) {
    fmt::print(stderr, "{}", help);
    return 2;
  }

  const std::filesystem::path speech = std::filesystem::path(first) / "speech";
  if (second == "--speak-all") SpeakAll(speech, third);
  else if (second == "--speak") SpeakClip(speech, third);
  else return Make(/*folder=*/first, /*option=*/second, /*product=*/third);
  return 0;
}

int main(int count, char** arguments) {
  try {
    return Run({arguments + 1, arguments + count});
  } catch (const std::exception& problem) {
    fmt::print(stderr, "{}\n", problem.what());
    return 1;
  }
}
