#include "engine/storage/DataFolder.h"

#include <fcntl.h>
#include <pwd.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>

#include "engine/values/Log.h"

namespace {

int lockedFolder = -1;

void Unlock() {
  if (lockedFolder >= 0) close(lockedFolder);
  lockedFolder = -1;
}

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

std::filesystem::path DefaultPathFor(std::string_view product) {
  const char* variable = std::getenv("XDG_DATA_HOME");
  std::filesystem::path dataHome = variable ? variable : "";
  if (!dataHome.is_absolute()) dataHome = HomeFolder() / ".local/share";  // a relative path counts as not set
  return dataHome / product;
}

void Use(const std::filesystem::path& folder) {
  Unlock();
  std::filesystem::path& inUse = DataFolderInUse();
  inUse = folder.has_filename() ? folder : folder.parent_path();  // without a slash at the end
  if (inUse.empty()) return;

  std::error_code error;
  inUse = std::filesystem::absolute(inUse, error);
  const bool isNew = std::filesystem::create_directories(inUse, error);
  if (isNew) std::filesystem::permissions(inUse, std::filesystem::perms::owner_all, error);
  if (error) Log::Error("The data folder {} can't be created: {}", inUse.string(), error.message());
}

// Locks the folder itself, because there may be no space on the disk for a lock file. Returns true if the folder can't
// be opened, so that only another program's lock keeps the app from starting.
bool Lock() {
  Unlock();
  lockedFolder = open(Path().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (lockedFolder < 0) return true;
  const bool isLocked = flock(lockedFolder, LOCK_EX | LOCK_NB) == 0;
  const bool isLockedByOther = !isLocked && errno == EWOULDBLOCK;
  return !isLockedByOther;
}

const std::filesystem::path& Path() { return DataFolderInUse(); }

}  // namespace DataFolder
