// Makes the packaged catalogue from content/ and the layout files in src/.
#include <fmt/format.h>

#include <exception>

#include "BuildContent.h"
#include "sheet/Sheet.h"

static constexpr char help[] = R"(Run it in the project's folder.
  content-builder OUT                       makes the packaged catalogue; what has not changed stays as it is
  content-builder OUT --no-speech           without the spoken clips
  content-builder OUT --speech-of PRODUCT   with the clips of one product only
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

static int Run(const std::vector<std::string>& words) {
  if (words.size() == 3 && words[0] == "--compare") return Compare(words[1], words[2]);
  if (words.size() == 2 && words[0] == "--sheet") {
    fmt::print("{}", PrintSheet(TasksOfFile(words[1])));
    return 0;
  }
  std::string option = words.size() > 1 ? words[1] : "";
  bool withSpeech = option != "--no-speech", ofOneProduct = option == "--speech-of";
  if (words.size() != (ofOneProduct ? 3 : withSpeech ? 1 : 2) || words[0].starts_with("-")) {
    const bool isAsked = words.size() == 1 && (words[0] == "--help" || words[0] == "-h");
    fmt::print(isAsked ? stdout : stderr, "{}", help);
    return isAsked ? 0 : 2;
  }
  const std::string refused = BuildContent(words[0], withSpeech, ofOneProduct ? words[2] : "");
  fmt::print(stderr, "{}", refused);
  return refused.empty() ? 0 : 3;
}

int main(int count, char** arguments) {
  try {
    return Run({arguments + 1, arguments + count});
  } catch (const std::exception& problem) {
    fmt::print(stderr, "{}\n", problem.what());
    return 1;
  }
}
