#include "engine/storage/Files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <system_error>
#include <utility>

#include "engine/storage/FsyncFolder.h"

namespace fs = std::filesystem;

namespace {

std::unexpected<std::string> FileFailure(const char* what, const fs::path& file, int code) {
  return std::unexpected(std::string(what) + " " + file.string() + ": " + std::generic_category().message(code));
}

// Closes the file when it goes out of scope.
class OpenFile {
 public:
  OpenFile(const fs::path& file, int flags) : descriptor(open(file.c_str(), flags | O_CLOEXEC, 0644)) {}
  OpenFile(const OpenFile&) = delete;
  ~OpenFile() { Close(); }

  explicit operator bool() const { return descriptor >= 0; }
  bool Sync() { return fsync(descriptor) == 0; }
  bool Close() { return descriptor < 0 || close(std::exchange(descriptor, -1)) == 0; }

  bool Append(std::string_view content) {
    while (!content.empty()) {
      const ssize_t writtenCount = write(descriptor, content.data(), content.size());
      if (writtenCount < 0 && errno == EINTR) continue;
      if (writtenCount < 0) return false;
      content.remove_prefix(writtenCount);
    }
    return true;
  }

  bool ReadAll(std::string& content) {
    struct stat facts;
    const bool hasKnownSize = fstat(descriptor, &facts) == 0 && S_ISREG(facts.st_mode);
    if (hasKnownSize) content.reserve(facts.st_size);

    char buffer[65536];
    while (true) {
      const ssize_t count = read(descriptor, buffer, sizeof buffer);
      if (count < 0 && errno == EINTR) continue;
      if (count < 0) return false;
      if (count == 0) return true;
      content.append(buffer, count);
    }
  }

 private:
  int descriptor;
};

}  // namespace

namespace Files {

Result<std::string> Read(const fs::path& file) {
  OpenFile open(file, O_RDONLY);
  std::string content;
  const bool succeeded = open && open.ReadAll(content);
  if (!succeeded) return FileFailure("Cannot read", file, errno);
  return content;
}

Result<void> Write(const fs::path& file, std::string_view content) {
  std::error_code ignored;
  if (file.has_parent_path()) fs::create_directories(file.parent_path(), ignored);

  fs::path temporaryFile = file;
  temporaryFile += ".new";
  OpenFile open(temporaryFile, O_WRONLY | O_CREAT | O_TRUNC);
  const bool succeeded = open && open.Append(content) && open.Sync() && open.Close();
  if (!succeeded) {
    auto failure = FileFailure("Cannot write", file, errno);
    fs::remove(temporaryFile, ignored);
    return failure;
  }

  auto moved = Move(temporaryFile, file);
  if (!moved) fs::remove(temporaryFile, ignored);
  return moved;
}

Result<void> Delete(const fs::path& file) {
  std::error_code error;
  fs::remove(file, error);
  if (error) return FileFailure("Cannot delete", file, error.value());
  return {};
}

Result<void> Move(const fs::path& from, const fs::path& to) {
  std::error_code error;
  fs::rename(from, to, error);
  if (error) return FileFailure("Cannot move to", to, error.value());
  FsyncFolder(to.parent_path());
  return {};
}

bool Exists(const fs::path& file) {
  std::error_code ignored;
  return fs::exists(file, ignored);
}

bool FsyncFolder(const fs::path& folder) {
  OpenFile open(folder.empty() ? "." : folder, O_RDONLY | O_DIRECTORY);
  return open && open.Sync();
}

std::optional<fs::path> ResolveInFolder(const fs::path& folder, std::string_view name) {
  if (name.empty() || name.contains('\0')) return std::nullopt;
  const fs::path path = fs::path(name).lexically_normal();
  const bool isFolderItself = path == ".";
  const bool isOutside = path.has_root_path() || *path.begin() == "..";
  if (isFolderItself || isOutside) return std::nullopt;
  return folder / path;
}

}  // namespace Files

std::filesystem::path Files::ProgramFolder() {
  std::error_code ignored;
  return std::filesystem::read_symlink("/proc/self/exe", ignored).parent_path();
}

std::filesystem::path Files::ContentFolder() { return ProgramFolder().parent_path() / "content"; }
