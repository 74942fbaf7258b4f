#include "engine/objects/LayoutNames.h"

#include <vector>

#include "engine/objects/Layouts.h"
#include "engine/storage/Files.h"

std::map<std::string, std::filesystem::path> LayoutFilesByName(const std::filesystem::path& folder) {
  namespace fs = std::filesystem;
  std::map<std::string, fs::path> named;
  auto name = [&](const std::string& key, const fs::path& file) {
    auto [known, isNew] = named.emplace(key, file);
    if (!isNew) throw LayoutError(file.string() + ": " + known->second.string() + " is also called " + key);
  };

  std::map<std::string, std::vector<fs::path>> namesakes;
  std::error_code noFolder;
  for (const fs::path& file : fs::recursive_directory_iterator(folder, noFolder)) {
    if (file.extension() != ".xml") continue;
    namesakes[file.stem()].push_back(file);
    if (fs::path inside = file.lexically_relative(folder); inside.has_parent_path())
      name(*inside.begin() / file.stem(), file);
  }
  for (const auto& [fileName, files] : namesakes) {
    for (const fs::path& file : files)
      if (files.size() == 1 || IsSceneLayout(Files::Read(file).value_or(""))) name(fileName, file);
  }
  return named;
}
