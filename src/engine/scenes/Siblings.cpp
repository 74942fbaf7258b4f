#include "engine/scenes/Siblings.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/stat.h>
#include <sys/wait.h>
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

bool Siblings::Open(const std::string& program, const std::string& link) {
  if (!IsInstalled(program)) return false;
  std::string file = SiblingProgramPath(program), variable = std::string(launchLinkVariable) + "=" + link;
  std::vector<char*> environment;
  for (char** entry = environ; *entry; ++entry) environment.push_back(*entry);
  environment.push_back(variable.data());
  environment.push_back(nullptr);
  char* arguments[] = {file.data(), nullptr};

  pid_t child = 0;
  if (posix_spawn(&child, file.c_str(), nullptr, nullptr, arguments, environment.data()) != 0) return false;
  waitpid(child, nullptr, WNOHANG);
  return true;
}

std::string Siblings::TakeLaunchLink() {
  const char* value = std::getenv(launchLinkVariable);
  std::string link = value ? value : "";
  unsetenv(launchLinkVariable);
  return link;
}

void Siblings::Listen(const std::filesystem::path& dataFolder) {
  if (linkPipe >= 0) close(linkPipe);
  linkPipe = -1;
  if (dataFolder.empty()) return;
  const std::filesystem::path file = dataFolder / linkPipeName;
  unlink(file.c_str());
  if (mkfifo(file.c_str(), 0600) == 0) linkPipe = open(file.c_str(), O_RDWR | O_NONBLOCK | O_CLOEXEC);
}

bool Siblings::SendLinkToRunningApp(const std::filesystem::path& dataFolder, const std::string& link) {
  const int file = open((dataFolder / linkPipeName).c_str(), O_WRONLY | O_NONBLOCK | O_CLOEXEC);
  if (file < 0) return false;
  const std::string line = link + "\n";  // written in one go, so that it arrives in one piece
  if (line.size() > PIPE_BUF || write(file, line.data(), line.size()) < 0)
    Log::Warning("A link could not be passed to the app that is already open");
  close(file);
  return true;
}

std::optional<std::string> Siblings::TakeLinkFromSecondLaunch() {
  char letter = 0;
  if (linkPipe < 0 || read(linkPipe, &letter, 1) != 1) return std::nullopt;
  std::string link;
  while (letter != '\n') {
    link += letter;
    if (read(linkPipe, &letter, 1) != 1) break;
  }
  return link;
}
