#include "app/Trial.h"

#include <stdlib.h>

#include <map>
#include <stdexcept>

#include "engine/storage/Files.h"

namespace Trials {
namespace {

// Created on first use, because trials register themselves before the app starts.
std::map<std::string, TrialFactory>& Planners() {
  static std::map<std::string, TrialFactory> planners;
  return planners;
}

struct TemporaryFolders {
  std::vector<std::filesystem::path> paths;
  ~TemporaryFolders() {
    std::error_code ignored;
    for (const auto& path : paths) std::filesystem::remove_all(path, ignored);
  }
};

}  // namespace

bool Add(const std::string& option, TrialFactory plan) { return Planners().emplace(option, plan).second; }

std::vector<std::string> Options() {
  std::vector<std::string> options;
  for (const auto& [option, plan] : Planners()) options.push_back(option);
  return options;
}

Trial Plan(const TrialRequest& request) { return Planners().at(request.option)(request); }

std::filesystem::path MakeTemporaryDataFolder() {
  static TemporaryFolders folders;
  std::string name = std::filesystem::temp_directory_path() / "kelvra-trial-XXXXXX";
  if (!mkdtemp(name.data())) throw std::runtime_error("can't create " + name);
  std::filesystem::path folder = folders.paths.emplace_back(name);
  // The app looks for speech clips in this subfolder first. Without it, the trial would need a server for them.
  std::filesystem::create_directory_symlink(Files::ContentFolder() / "speech/CEA", folder / "CEA");
  return folder;
}

}  // namespace Trials
