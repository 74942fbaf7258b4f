#include "shot/AllSizes.h"

#include <sys/wait.h>
#include <unistd.h>

#include <fstream>
#include <map>

#include "driver/WindowShapes.h"
#include "engine/drawing/pictures/Pixels.h"
#include "engine/storage/DataFolder.h"
#include "engine/storage/Files.h"
#include "engine/values/Random.h"

namespace fs = std::filesystem;

namespace {
// Each run numbers its pictures, and writes their names into a file, one per line.
fs::path NumberedPicture(const fs::path& folder, int number) { return folder / (std::to_string(number) + ".png"); }

pid_t StartRun(AppOptions options, const fs::path& folder, const Shoot& shoot) {
  fs::create_directories(folder);
  UseCopyOfData(options, folder / "data");
  const pid_t run = fork();
  const bool isNewProcess = run == 0;
  if (!isNewProcess) return run;

  int count = 0;
  const auto fileOf = [&](const std::string& name) {
    std::ofstream(folder / "names", std::ios::app) << name << '\n';
    const int number = count++;
    return NumberedPicture(folder, number).string();
  };
  const bool succeeded = shoot(options, fileOf);
  _exit(succeeded ? 0 : 1);
}

bool HasSucceeded(pid_t run) {
  int status = 1;
  return run > 0 && waitpid(run, &status, 0) == run && status == 0;
}

bool SaveSideBySide(const std::string& file, const std::vector<Picture>& pictures) {
  constexpr int gap = 16;
  int width = -gap;
  int height = 0;
  for (const Picture& picture : pictures) {
    width += picture.Width() + gap;
    height = std::max(height, picture.Height());
  }

  std::vector<Color32> sheet(size_t(width) * height, Color32{64, 64, 64, 255});
  int left = 0;
  for (const Picture& picture : pictures) {
    const std::vector<Color32>& rows = picture.Shared()->Rows();
    for (int y = 0; y < picture.Height(); ++y)
      std::copy_n(&rows[y * picture.Width()], picture.Width(), &sheet[y * width + left]);
    left += picture.Width() + gap;
  }
  return SavePng(file, width, height, sheet);
}
}  // namespace

void UseCopyOfData(AppOptions& options, const fs::path& copy) {
  fs::path original = options.dataFolder;
  if (original.empty()) original = DataFolder::DefaultPathFor("kelvra" + options.product);
  if (fs::exists(original)) {
    fs::create_directories(copy);
    for (const auto& entry : fs::directory_iterator(original)) {
      if (!entry.is_fifo())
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
  size_t succeeded = 0;
  for (pid_t run : runs)
    if (HasSucceeded(run)) ++succeeded;

  std::map<std::string, std::vector<Picture>> pictures;  // by file, one for each shape
  for (const WindowShape& shape : windowShapes) {
    std::ifstream names(scratch / shape.name / "names");
    int number = 0;
    for (std::string name; std::getline(names, name); ++number) {
      const std::string bytes = Files::Read(NumberedPicture(scratch / shape.name, number)).value_or("");
      const Picture picture = Picture::FromBytes(name, bytes);
      if (picture) pictures[name].push_back(picture);
    }
  }
  for (const auto& [file, shapes] : pictures) {
    const bool isSaved = SaveSideBySide(file, shapes);
    if (!isSaved) throw std::runtime_error("could not write a picture to " + file);
  }
  return succeeded == runs.size();
}
