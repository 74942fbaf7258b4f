#include "Fonts.h"

void PackFonts(PackagePart& part) {
  std::filesystem::create_directories(part.folder);
  // Fonts that aren't installed are left out. The app reports them itself.
  for (const char* family : {"Andika", "Quicksand", "NotoColorEmoji", "NotoSansCJK", "LXGWWenKai-Bold",
                             "LXGWWenKai-Medium", "LXGWWenKai-Regular", "DejaVuSans.ttf"}) {
    for (auto& file : FilesBelow("/usr/share/fonts")) {
      std::string name = file.filename();
      if (!name.starts_with(family)) continue;
      if (name == "LXGWWenKai-Medium.ttf") name = "LXGWWenKai-Bold.ttf";  // Debian 13's name for the bold font
      std::filesystem::remove(part.folder / name);
      std::filesystem::create_symlink(file, part.folder / name);
      part.Keep(name);
    }
  }
  part.List("data", "fonts", "");
}
