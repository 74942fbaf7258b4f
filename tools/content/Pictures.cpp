#include "Pictures.h"

#include <algorithm>

#include "Emoji.h"
#include "QuestionPictures.h"
#include "Texts.h"
#include "engine/drawing/pictures/Pixels.h"

namespace {

constexpr int emojiSize = 192;

// The pages of concepts ask for their pictures in small letters, but know them by the name as it was written.
std::string PictureKey(std::string path) {
  if (path.starts_with("Scrolling/") || path.starts_with("CE/")) {
    size_t name = path.find('/') + 1;
    std::transform(path.begin() + name, path.end(), path.begin() + name,
                   [](unsigned char c) { return std::tolower(c); });
  }
  return path;
}

void AddPicture(PackagePart& part, const std::string& path, const std::string& ending) {
  part.List("picture", PictureKey(path), path + ending, path.substr(path.rfind('/') + 1));
}

void AddFiles(PackagePart& part) {
  const std::filesystem::path folder = "content/pictures";
  for (const char* ending : {".svg", ".png", ".jpg"}) {
    for (auto& file : FilesBelow(folder, ending)) {
      auto path = file.lexically_relative(folder);
      std::filesystem::create_directories((part.folder / path).parent_path());
      std::filesystem::copy_file(file, part.folder / path, std::filesystem::copy_options::overwrite_existing);
      AddPicture(part, std::filesystem::path(path).replace_extension(), ending);
    }
  }
}

void AddEmoji(PackagePart& part) {
  EmojiFont font;
  for (auto& [path, emoji] : ReadNamedTexts(ReadSource("content/pictures/emoji.txt"))) {
    auto file = part.folder / (path + ".png");
    std::filesystem::create_directories(file.parent_path());
    if (!SavePng(file, emojiSize, emojiSize, font.Draw(emoji, emojiSize)))
      throw std::runtime_error("cannot write " + file.string());
    AddPicture(part, path, ".png");
  }
}

void AddQuestionPictures(PackagePart& part) {
  std::set<std::string> names;
  for (auto product :
       {CurriculumProduct::Maths, CurriculumProduct::English, CurriculumProduct::Tables, CurriculumProduct::Spelling})
    names.merge(PictureNames(ReadCurriculum("content/questions", product)));
  for (const std::string& name : names)
    if (auto drawing = DrawQuestionPicture(name)) part.Add("picture", name, ".svg", *drawing);
}

}  // namespace

void PackPictures(PackagePart& part) {
  AddFiles(part);
  AddEmoji(part);
  AddQuestionPictures(part);
}
