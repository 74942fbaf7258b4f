#include "engine/scenes/Siblings.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <vector>

#include "engine/storage/Files.h"

static constexpr char launchLinkVariable[] = "LAUNCH_LINK";
static std::filesystem::path siblingsFolder;

static std::filesystem::path FileOfSibling(const std::string& program) {
  if (!siblingsFolder.empty()) return siblingsFolder / program;
  return Files::ProgramFolder() / program;
}

void Siblings::SetFolder(std::filesystem::path folder) { siblingsFolder = std::move(folder); }

bool Siblings::IsInstalled(const std::string& program) {
  return !program.contains('/') && access(FileOfSibling(program).c_str(), X_OK) == 0;
}

bool Siblings::Open(const std::string& program, const std::string& link) {
  if (!IsInstalled(program)) return false;
  std::string file = FileOfSibling(program), variable = std::string(launchLinkVariable) + "=" + link;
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

std::string Siblings::TakeLink() {
  const char* value = std::getenv(launchLinkVariable);
  std::string link = value ? value : "";
  unsetenv(launchLinkVariable);
  return link;
}
