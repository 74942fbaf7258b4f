#include "engine/objects/LayoutNames.h"

#include <vector>

#include "engine/objects/Layouts.h"
#include "engine/storage/Files.h"

namespace fs = std::filesystem;

static void AddLayoutName(std::map<std::string, fs::path>& filesByName, const std::string& name, const fs::path& file) {
  const auto [known, isNew] = filesByName.emplace(name, file);
  if (!isNew) throw LayoutError(file.string() + ": " + known->second.string() + " is also called " + name);
}

// Scenes are also known by their file name alone, and so are templates if no other file has the same name. Only its
// content says whether a file is a scene.
static void AddShortNames(std::map<std::string, fs::path>& filesByName,
                          const std::map<std::string, std::vector<fs::path>>& filesByFileName) {
  for (const auto& [fileName, files] : filesByFileName) {
    for (const fs::path& file : files) {
      const bool isUnique = files.size() == 1;
      if (isUnique || IsSceneLayout(Files::Read(file).value_or(""))) AddLayoutName(filesByName, fileName, file);
    }
  }
}

std::map<std::string, fs::path> LayoutFilesByName(const fs::path& folder) {
  std::map<std::string, fs::path> filesByName;
  std::map<std::string, std::vector<fs::path>> filesByFileName;
  std::error_code ignored;  // a missing folder has no layouts
  for (const fs::path& file : fs::recursive_directory_iterator(folder, ignored)) {
    if (file.extension() != ".xml") continue;
    filesByFileName[file.stem()].push_back(file);
    const fs::path relativePath = file.lexically_relative(folder);  // such as "ui/dialogs/OkPopup.xml"
    const bool isInSubfolder = relativePath.has_parent_path();
    if (!isInSubfolder) continue;
    const fs::path topFolder = *relativePath.begin();
    AddLayoutName(filesByName, topFolder / file.stem(), file);  // "ui/OkPopup"
  }

  AddShortNames(filesByName, filesByFileName);
  return filesByName;
}
