#include "ContentKind.h"

#include <algorithm>

static std::vector<ContentKind>& KnownKinds() {
  static std::vector<ContentKind> kinds;
  return kinds;
}

SourceFiles ContentKind::Sources() const {
  SourceFiles files;
  for (const auto& path : paths) {
    if (std::filesystem::is_regular_file(path)) files.push_back(path);
    else files = std::move(files) + FilesBelow(path);
  }
  return files;
}

bool AddContentKind(ContentKind kind) {
  const auto next = std::ranges::upper_bound(KnownKinds(), kind.name, {}, &ContentKind::name);
  KnownKinds().insert(next, std::move(kind));
  return true;  // for the variable in CONTENT_KIND, whose only purpose is that this call runs before main()
}

const std::vector<ContentKind>& ContentKinds() { return KnownKinds(); }
