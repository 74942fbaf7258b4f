#include "Pictures.h"

#include "Drawings.h"
#include "Emoji.h"
#include "engine/drawing/pictures/Pixels.h"
#include "tools/content/ContentKind.h"
#include "tools/content/LineReader.h"
#include "tools/content/checks/RowText.h"
#include "tools/content/drawings/QuestionPictures.h"

namespace fs = std::filesystem;

namespace {

constexpr int emojiSize = 192;

void ListPicture(PackagePart& part, const std::string& path, const std::string& ending) {
  part.List("picture", PictureKey(path), path + ending, path.substr(path.rfind('/') + 1));
}

// Questions ask for a picture by its file name, whichever subfolder it's in.
std::string PathInPackage(const fs::path& file, const fs::path& folder) {
  const fs::path path = file.lexically_relative(folder).replace_extension();
  const bool isForQuestions = *path.begin() == "questions";
  return isForQuestions ? path.filename() : path;
}

class PicturePacker {
 public:
  explicit PicturePacker(PackagePart& part) : part(part) {}

  void AddFile(const fs::path& file, const std::string& path) {
    problems.Try(file.native(), [&] {
      const std::string ending = file.extension();
      Claim(path, file);
      if (ending == ".svg") {
        drawings[path] = ReadSource(file);
        CheckDrawing(drawings[path]);
      }
      fs::create_directories((part.folder / path).parent_path());
      fs::copy_file(file, part.folder / (path + ending), fs::copy_options::overwrite_existing);
      ListPicture(part, path, ending);
    });
  }

  void AddEmoji(const NamedLine& emoji) {
    problems.Try(emoji.line.Place(), [&] {
      Claim(emoji.name, emoji.line.Place());
      AddEmojiPicture(part, emoji.name, emoji.text);
    });
  }

  // Adds a drawing that is put together from others. Later recipes can use it, too.
  void AddPutTogether(const NamedLine& recipe) {
    problems.Try(recipe.line.Place(), [&] {
      Claim(recipe.name, recipe.line.Place());
      const std::string svg = PutTogether(recipe.text, drawings);
      part.Write(recipe.name + ".svg", svg);
      ListPicture(part, recipe.name, ".svg");
      drawings[recipe.name] = svg;
    });
  }

  Problems problems;

 private:
  void Claim(const std::string& path, const std::string& place) {
    const auto [first, isNew] = places.emplace(PictureKey(path), place);
    if (!isNew) throw std::runtime_error("the picture \"" + path + "\" is already in " + first->second);
  }

  PackagePart& part;
  std::map<std::string, std::string> places, drawings;
};

std::vector<Color32> SideBySide(const std::vector<std::vector<Color32>>& squares) {
  std::vector<Color32> pixels;
  for (int row = 0; row < emojiSize; ++row) {
    for (const std::vector<Color32>& square : squares) {
      const auto start = square.begin() + row * emojiSize;
      pixels.insert(pixels.end(), start, start + emojiSize);
    }
  }
  return pixels;
}

}  // namespace

// If there are several emoji, separated by spaces, draws them side by side.
void AddEmojiPicture(PackagePart& part, const std::string& key, const std::string& emoji) {
  static const EmojiFont font;
  std::vector<std::vector<Color32>> squares;
  for (const std::string& single : Pieces(emoji, ' ')) squares.push_back(font.Draw(single, emojiSize));

  const fs::path file = part.folder / (key + ".png");
  fs::create_directories(file.parent_path());
  const bool isSaved = SavePng(file, emojiSize * int(squares.size()), emojiSize, SideBySide(squares));
  if (!isSaved) throw CannotWrite(file);
  ListPicture(part, key, ".png");
}

void AddPictures(PackagePart& part, const fs::path& folder) {
  PicturePacker packer(part);
  for (const char* ending : {".svg", ".png", ".jpg"})
    for (auto& file : FilesBelow(folder, ending)) packer.AddFile(file, PathInPackage(file, folder));
  SourceFiles lists = FilesBelow(folder / "emoji", ".txt") + FilesBelow(folder / "questions", ".txt");
  for (const NamedLine& emoji : ReadNamedLines(LinesOf(lists))) packer.AddEmoji(emoji);
  for (const NamedLine& recipe : ReadNamedLines(LinesOf(FilesBelow(folder, ".parts")))) packer.AddPutTogether(recipe);
  packer.problems.ThrowIfAny();
}

static void PackPictures(PackagePart& part) { AddPictures(part, "content/pictures"); }
CONTENT_KIND(PackPictures, "pictures", "content/pictures")

void PackDrawnPictures(PackagePart& part, const std::map<std::string, std::string>& used) {
  Problems problems;
  for (auto& [name, place] : used) {
    problems.Try(place, [&] {
      const auto drawing = DrawQuestionPicture(name);
      if (drawing) part.Add("picture", name, ".svg", *drawing);
    });
  }
  problems.ThrowIfAny();
}
