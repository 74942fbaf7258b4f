#include "ContentKind.h"

#include <algorithm>

static std::vector<ContentKind>& KnownKinds() {
  static std::vector<ContentKind> kinds;
  return kinds;
}

SourceFiles ContentKind::Sources() const {
  SourceFiles files;
  for (const auto& path : paths)
    files = std::move(files) + (std::filesystem::is_regular_file(path) ? SourceFiles{path} : FilesBelow(path));
  return files;
}

bool AddContentKind(ContentKind kind) {
  auto place = std::ranges::upper_bound(KnownKinds(), kind.name, {}, &ContentKind::name);
  KnownKinds().insert(place, std::move(kind));
  return true;
}

const std::vector<ContentKind>& ContentKinds() { return KnownKinds(); }
