#include "support/FixedContent.h"

#include <regex>
#include <sstream>

#include "engine/assets/CatalogueIndex.h"
#include "engine/storage/Files.h"
#include "support/TemporaryFolder.h"
#include "tools/content/Package.h"
#include "tools/content/curriculum/ContentDatabase.h"
#include "tools/content/curriculum/TuningDocuments.h"

namespace {

// The shipped lessons belong to different concepts that have the same IDs. Sample lessons are kept.
bool IsLessonOfAConcept(const std::string& indexLine) {
  static const std::regex lesson(R"(^text\t(scrolling|paged)_[125]\d\d\d\t)");
  return std::regex_search(indexLine, lesson);
}

class FixedCatalogue {
 public:
  TemporaryFolder folder;

  FixedCatalogue() {
    for (auto product : {CurriculumProduct::Maths, CurriculumProduct::English, CurriculumProduct::Spelling}) {
      auto concepts = ReadCurriculum("tests/support/content/questions", product);
      std::string database = ContentDatabaseName(product);
      WriteContentDatabase(folder.path / database, MakeContentRows(concepts));
      List("data", database, database);
      for (auto& [file, text] : MakeTuningDocuments("tests/support/content/questions", product, concepts))
        AddDocument(file, text);
    }
    for (auto& file : FilesBelow("tests/support/content/tuning")) AddDocument(file.filename(), ReadSource(file));
    AddShipped("build/content");
  }

 private:
  void List(const std::string& kind, const std::string& key, const std::string& file) {
    lines[kind + "\t" + key] = CatalogueIndex::Write({{kind, key, file, key}});
  }
  void AddDocument(const std::filesystem::path& file, const std::string& text) {
    Files::Write(folder.path / file, text).value();
    List("text", file.stem(), file);
  }
  void AddShipped(const std::filesystem::path& shipped) {
    for (auto& part : std::filesystem::directory_iterator(std::filesystem::absolute(shipped)))
      if (part.is_directory()) std::filesystem::create_directory_symlink(part, folder.path / part.path().filename());
    std::istringstream index(ReadSource(shipped / CatalogueIndex::fileName));
    for (std::string line; std::getline(index, line);)
      if (!IsLessonOfAConcept(line)) lines.emplace(line.substr(0, line.find('\t', line.find('\t') + 1)), line + "\n");
    std::string all;
    for (auto& [asset, line] : lines) all += line;
    Files::Write(folder.path / CatalogueIndex::fileName, all).value();
  }

  std::map<std::string, std::string> lines;  // lines of the index, by kind and key
};

}  // namespace

std::filesystem::path FixedContent() {
  static const FixedCatalogue catalogue;
  return catalogue.folder.path;
}
