#include "shot/AllSizes.h"

#include <sys/wait.h>
#include <unistd.h>

#include <fstream>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "driver/WindowShapes.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/storage/DataFolder.h"
#include "engine/storage/Files.h"
#include "engine/values/Random.h"
#include "shot/PictureSheet.h"

namespace fs = std::filesystem;

namespace {
// In its own folder, each run numbers its pictures, and writes their names into a file, one per line.
fs::path NumberedPicture(const fs::path& folder, int number) { return folder / (std::to_string(number) + ".png"); }
fs::path NamesFile(const fs::path& folder) { return folder / "names"; }

pid_t StartRun(AppOptions options, const fs::path& folder, const Shoot& shoot) {
  fs::create_directories(folder);
  UseCopyOfData(options, folder / "data");
  const pid_t run = fork();
  const bool isNewProcess = run == 0;
  if (!isNewProcess) return run;

  int count = 0;
  const auto fileOf = [&](const std::string& name) {
    std::ofstream(NamesFile(folder), std::ios::app) << name << '\n';
    const int number = count++;
    return NumberedPicture(folder, number).string();
  };
  const bool succeeded = shoot(options, fileOf);
  _exit(succeeded ? 0 : 1);
}

// Returns the pictures that a run has taken, with their names.
std::vector<std::pair<std::string, Picture>> PicturesOfRun(const fs::path& folder) {
  std::vector<std::pair<std::string, Picture>> pictures;
  std::ifstream names(NamesFile(folder));
  int number = 0;
  for (std::string name; std::getline(names, name); ++number) {
    const std::string bytes = Files::Read(NumberedPicture(folder, number)).value_or("");
    const Picture picture = Picture::FromBytes(name, bytes);
    if (picture) pictures.emplace_back(name, picture);
  }
  return pictures;
}

// Returns false if the run has failed.
bool WaitForRun(pid_t run) {
  int status = 1;
  return run > 0 && waitpid(run, &status, 0) == run && status == 0;
}

// Writes one file for each name, with the pictures from all shapes next to each other.
void SaveSideBySide(const fs::path& scratch) {
  std::map<std::string, std::vector<Picture>> picturesByName;
  for (const WindowShape& shape : windowShapes) {
    for (const auto& [name, picture] : PicturesOfRun(scratch / shape.name)) picturesByName[name].push_back(picture);
  }
  for (const auto& [name, pictures] : picturesByName) SavePictureSheet(name, pictures, /*columns=*/pictures.size());
}
}  // namespace

void UseCopyOfData(AppOptions& options, const fs::path& copy) {
  fs::path original = options.dataFolder;
  if (original.empty()) original = DataFolder::DefaultPathFor("kelvra" + options.product);
  if (fs::exists(original)) {
    fs::create_directories(copy);
    for (const auto& entry : fs::directory_iterator(original)) {
      const bool isPipeOfRunningApp = entry.is_fifo();  // it receives links from other apps, and can't be copied
      if (isPipeOfRunningApp) continue;
      fs::copy(entry, copy / entry.path().filename(), fs::copy_options::recursive | fs::copy_options::copy_symlinks);
    }
  }
  options.dataFolder = copy;
}

bool ShootAllSizes(AppOptions options, const fs::path& scratch, const Shoot& shoot) {
  Random::Seed(Random::Whole(0, 1 << 30));  // so that all three runs get the same questions
  std::vector<pid_t> runs;
  for (const WindowShape& shape : windowShapes) {
    options.width = shape.width;
    options.height = shape.height;
    runs.push_back(StartRun(options, scratch / shape.name, shoot));
  }

  bool haveAllSucceeded = true;
  for (const pid_t run : runs) {
    const bool hasSucceeded = WaitForRun(run);
    if (!hasSucceeded) haveAllSucceeded = false;
  }
  SaveSideBySide(scratch);
  return haveAllSucceeded;
}
