#include "Databases.h"

#include "ContentDatabase.h"
#include "TuningDocuments.h"

void PackDatabases(PackagePart& part) {
  std::filesystem::create_directories(part.folder);
  for (auto product :
       {CurriculumProduct::Maths, CurriculumProduct::English, CurriculumProduct::Tables, CurriculumProduct::Spelling}) {
    auto concepts = ReadCurriculum("content/questions", product);
    std::string name = ContentDatabaseName(product);
    WriteContentDatabase(part.folder / name, MakeContentRows(concepts));
    part.List("data", name, name);
    for (auto& [file, text] : MakeTuningDocuments("content/questions", product, concepts))
      part.Add("text", std::filesystem::path(file).stem(), ".json", text);
  }
}
