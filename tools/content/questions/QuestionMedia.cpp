// Asks for the clips and the pictures of all questions.
#include "QuestionClips.h"
#include "tools/content/ContentKind.h"
#include "tools/content/QuestionPictures.h"

static void PackQuestionMedia(PackagePart& part) {
  using enum CurriculumProduct;
  for (auto product : {Maths, English, Tables, Spelling}) {
    auto concepts = ReadCurriculum("content/questions", product);
    for (auto& [key, spoken] : QuestionClips(product, MakeContentRows(concepts).questions)) part.AddSpokenClip(key, spoken);
    for (auto& learned : concepts)
      for (auto& name : PictureNames({learned})) part.UsePicture(name, "concept " + std::to_string(learned.id));
  }
}
CONTENT_KIND(PackQuestionMedia, "questionMedia", "content/questions")
