#include "engine/scenes/Siblings.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/stat.h>
#include <unistd.h>

#include <climits>
#include <cstdlib>
#include <vector>

#include "engine/storage/Files.h"
#include "engine/values/Log.h"

static constexpr char launchLinkVariable[] = "LAUNCH_LINK";
static constexpr char linkPipeName[] = "links";
static std::filesystem::path siblingsFolder;
static int linkPipe = -1;

static std::filesystem::path SiblingProgramPath(const std::string& program) {
  if (!siblingsFolder.empty()) return siblingsFolder / program;
  return Files::ProgramFolder() / program;
}

void Siblings::OverrideProgramFolder(std::filesystem::path folder) { siblingsFolder = std::move(folder); }

bool Siblings::IsInstalled(const std::string& program) {
  return !program.contains('/') && access(SiblingProgramPath(program).c_str(), X_OK) == 0;
}

// Returns our own environment variables and this one. The list only points to their text.
static std::vector<char*> EnvironmentWith(std::string& extraVariable) {
  std::vector<char*> environment;
  for (char** variable = environ; *variable; ++variable) environment.push_back(*variable);
  environment.push_back(extraVariable.data());
  environment.push_back(nullptr);
  return environment;
}

bool Siblings::Open(const std::string& program, const std::string& link) {
  if (!IsInstalled(program)) return false;

  std::string file = SiblingProgramPath(program);
  char* arguments[] = {file.data(), nullptr};
  std::string linkVariable = std::string(launchLinkVariable) + "=" + link;
  const std::vector<char*> environment = EnvironmentWith(linkVariable);
  return posix_spawn(nullptr, file.c_str(), nullptr, nullptr, arguments, environment.data()) == 0;
}

std::string Siblings::TakeLaunchLink() {
  const char* value = std::getenv(launchLinkVariable);
  std::string link = value ? value : "";
  unsetenv(launchLinkVariable);
  return link;
}

void Siblings::StopListening() {
  if (linkPipe >= 0) close(linkPipe);
  linkPipe = -1;
}

void Siblings::Listen(const std::filesystem::path& dataFolder) {
  StopListening();
  if (dataFolder.empty()) return;
  const std::filesystem::path file = dataFolder / linkPipeName;
  unlink(file.c_str());  // left by an earlier launch
  if (mkfifo(file.c_str(), 0600) == 0) linkPipe = open(file.c_str(), O_RDWR | O_NONBLOCK | O_CLOEXEC);
}

bool Siblings::SendLinkToRunningApp(const std::filesystem::path& dataFolder, const std::string& link) {
  const int file = open((dataFolder / linkPipeName).c_str(), O_WRONLY | O_NONBLOCK | O_CLOEXEC);
  if (file < 0) return false;            // no program is listening
  const std::string line = link + "\n";  // written in one go, so that it arrives in one piece
  const bool isSent = line.size() <= PIPE_BUF && write(file, line.data(), line.size()) >= 0;
  if (!isSent) Log::Warning("A link could not be passed to the app that is already open");
  close(file);
  return true;  // the other app is listening, even if it didn't get the link
}

static std::optional<char> ReadCharFromLinkPipe() {
  char character = 0;
  const bool hasRead = linkPipe >= 0 && read(linkPipe, &character, 1) == 1;
  return hasRead ? std::optional(character) : std::nullopt;
}

std::optional<std::string> Siblings::TakeLinkFromSecondLaunch() {
  std::optional<char> next = ReadCharFromLinkPipe();
  if (!next) return std::nullopt;

  std::string link;
  while (next && *next != '\n') {
    link += *next;
    next = ReadCharFromLinkPipe();
  }
  return link;
}
