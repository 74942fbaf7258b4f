#include "engine/storage/DataFolder.h"

#include <pwd.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cstdlib>

#include "engine/values/Log.h"

namespace {

std::filesystem::path& DataFolderInUse() {
  static std::filesystem::path folder;
  return folder;
}

std::filesystem::path HomeFolder() {
  if (const char* home = std::getenv("HOME"); home && *home) return home;
  const passwd* user = getpwuid(getuid());
  return user ? user->pw_dir : "/";
}

}  // namespace

namespace DataFolder {

std::filesystem::path OfProduct(std::string_view product) {
  const char* chosen = std::getenv("XDG_DATA_HOME");
  std::filesystem::path all = chosen ? chosen : "";
  if (!all.is_absolute()) all = HomeFolder() / ".local/share";  // a relative one counts as not set
  return all / product;
}

void Use(const std::filesystem::path& folder) {
  std::error_code error;
  DataFolderInUse() = std::filesystem::absolute(folder, error);
  if (std::filesystem::is_directory(folder, error)) return;
  std::filesystem::create_directories(folder.parent_path(), error);
  if (mkdir(folder.c_str(), 0700) != 0) Log::Error("The data folder {} cannot be made", folder.string());
}

const std::filesystem::path& Path() { return DataFolderInUse(); }

}  // namespace DataFolder
