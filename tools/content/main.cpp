// content-databases OUTDIR [TUNINGDIR]
//
// Makes the four content databases and the pictures of their questions from content/questions.
// With a second folder (content/tuning) it also renews the tuning documents that follow from the concepts.
#include <cstdio>

#include "ContentDatabase.h"
#include "QuestionPictures.h"
#include "TuningDocuments.h"
#include "engine/storage/Files.h"

namespace {

void WriteText(const std::filesystem::path& file, const std::string& text) {
  if (auto written = Files::Write(file, text); !written) throw std::runtime_error(written.error());
}

void BuildProduct(CurriculumProduct product, const std::filesystem::path& folder, const char* tuningFolder) {
  auto concepts = ReadCurriculum("content/questions", product);
  ContentRows rows = MakeContentRows(concepts);
  WriteContentDatabase(folder / ContentDatabaseName(product), rows);
  for (const std::string& name : PictureNames(concepts)) {
    if (auto picture = DrawQuestionPicture(name)) WriteText(folder / "pictures" / (name + ".svg"), *picture);
  }
  if (tuningFolder) {
    for (auto& [name, text] : MakeTuningDocuments(product, concepts)) WriteText(std::filesystem::path(tuningFolder) / name, text);
  }
  std::printf("%s: %zu concepts, %zu questions\n", ContentDatabaseName(product).c_str(), rows.concepts.size(), rows.questions.size());
}

}  // namespace

int main(int count, char** arguments) {
  if (count < 2) {
    std::fprintf(stderr, "usage: content-databases OUTDIR [TUNINGDIR]\n");
    return 2;
  }
  try {
    std::filesystem::create_directories(arguments[1]);
    for (auto product : {CurriculumProduct::Maths, CurriculumProduct::English, CurriculumProduct::Tables, CurriculumProduct::Spelling}) {
      BuildProduct(product, arguments[1], count > 2 ? arguments[2] : nullptr);
    }
  } catch (const std::exception& problem) {
    std::fprintf(stderr, "%s\n", problem.what());
    return 1;
  }
}
