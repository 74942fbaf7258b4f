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
      AddCurriculum(product);
    }
    for (auto& file : FilesBelow("tests/support/content/tuning")) AddDocument(file.filename(), ReadSource(file));
    AddShipped("build/content");
    WriteIndex();
  }

 private:
  void AddCurriculum(CurriculumProduct product) {
    const std::filesystem::path source = "tests/support/content/questions";
    const auto concepts = ReadCurriculum(source, product);
    const std::string database = ContentDatabaseName(product);
    WriteContentDatabase(folder.path / database, MakeContentRows(concepts));
    AddToIndex("data", database, database);
    for (auto& [file, text] : MakeTuningDocuments(source, product, concepts)) AddDocument(file, text);
  }

  void AddDocument(const std::filesystem::path& file, const std::string& text) {
    Files::Write(folder.path / file, text).value();
    AddToIndex("text", file.stem(), file);
  }

  // Links to the shipped files, except for those that the catalogue already has.
  void AddShipped(const std::filesystem::path& shipped) {
    for (auto& entry : std::filesystem::directory_iterator(std::filesystem::absolute(shipped))) {
      const auto link = folder.path / entry.path().filename();
      if (entry.is_directory()) std::filesystem::create_directory_symlink(entry, link);
    }

    std::istringstream index(ReadSource(shipped / CatalogueIndex::fileName));
    for (std::string line; std::getline(index, line);) {
      if (IsLessonOfAConcept(line)) continue;
      const size_t endOfKind = line.find('\t');
      const size_t endOfKey = line.find('\t', endOfKind + 1);
      lines.emplace(line.substr(0, endOfKey), line + "\n");
    }
  }

  void AddToIndex(const std::string& kind, const std::string& key, const std::string& file) {
    lines[kind + "\t" + key] = CatalogueIndex::Write({{kind, key, file, key}});
  }
  void WriteIndex() {
    std::string index;
    for (auto& [asset, line] : lines) index += line;
    Files::Write(folder.path / CatalogueIndex::fileName, index).value();
  }

  std::map<std::string, std::string> lines;  // lines of the index, by kind and key
};

}  // namespace

std::filesystem::path FixedContent() {
  static const FixedCatalogue catalogue;
  return catalogue.folder.path;
}
