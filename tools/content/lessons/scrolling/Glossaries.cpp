// Packs the glossaries. Scrolling lessons explain these words when the child taps them. Each term is a line:
//
//   factor (KS2): A number that divides another one exactly.
#include <fmt/format.h>

#include <set>

#include "ScrollingPage.h"
#include "concepts/scrolling/GlossaryData.h"
#include "engine/values/Pattern.h"
#include "tools/content/ContentKind.h"
#include "tools/content/lessons/RecordKeys.h"

namespace lessons::scrolling {
namespace {

void PackGlossary(PackagePart& part, const std::string& file, CurriculumProduct product) {
  static const Pattern entry(R"(^([^:(]+?)(?: \((KS1|KS2|KS1, KS2)\))? ?: ?(.+)$)");
  const char* example = "factor (KS2): A number that divides another one exactly.";
  GlossaryData glossary;
  LessonAssets assets;
  std::set<std::pair<std::string, std::string>> seen;
  ReadLines(LinesOf({file}), [&](const SourceLine& line) {
    const Place place{line.file, line.number};
    const auto found = entry.Find(line.text);
    if (!found) place.Fail("cannot read this term", example);
    const std::string term = (*found)[1];
    const std::string ages = (*found)[2];
    const auto [picture, text] = SplitPicture((*found)[3]);
    const bool isNew = seen.emplace(term, ages).second;
    if (!isNew) place.Fail("this term is already explained", example);

    const std::string spoken = SpokenLessonText(text);
    glossary.data.push_back({term, AsFormula(text), spoken, picture, ages});
    AddSpeech(assets, spoken, product);
    AddPicture(assets, picture, place);
  });
  part.Add("text", fmt::format("eng_glossary_{}", int(product)), ".json", WithoutDefaults(glossary).Write());
  RequestAssets(assets, {file, 1}, part);
}

const char* const mathsFile = "content/lessons/glossary-maths.txt";
const char* const englishFile = "content/lessons/glossary-english.txt";

void PackGlossaries(PackagePart& part) {
  PackGlossary(part, mathsFile, CurriculumProduct::Maths);
  PackGlossary(part, englishFile, CurriculumProduct::English);
}
CONTENT_KIND(PackGlossaries, "glossaries", mathsFile, englishFile, "src/concepts/SpeechKeys.h",
             "src/concepts/scrolling/GlossaryData.h")

}  // namespace
}  // namespace lessons::scrolling
