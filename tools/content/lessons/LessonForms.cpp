#include "LessonForms.h"

#include <fmt/format.h>

#include "concepts/LessonList.h"
#include "engine/values/JsonRecords.h"
#include "tools/content/ContentKind.h"
#include "tools/content/curriculum/ContentDatabase.h"
#include "tools/content/lessons/paged/Stories.h"

namespace lessons {

namespace {

std::map<std::string, LessonForm>& Forms() {
  static std::map<std::string, LessonForm> forms;
  return forms;
}

LessonConcepts ReadConcepts() {
  LessonConcepts concepts;
  using enum CurriculumProduct;
  for (CurriculumProduct product : {Maths, English, Tables, Spelling}) {
    for (const CurriculumConcept& learned : ReadCurriculum("content/questions", product)) {
      concepts[learned.id] = {product, learned.title, SchoolYear(learned)};
      const auto withStory = std::ranges::find_if(learned.questions, &CurriculumQuestion::showsStory);
      if (withStory != learned.questions.end()) concepts[learned.id].storyQuestion = withStory->place;
    }
  }
  return concepts;
}

void PackLessons(PackagePart& part) {
  Problems problems;
  std::vector<ListedLesson> list;
  for (const Lesson& lesson : ReadLessons("content/lessons")) {
    problems.Try(lesson.place.Name(), [&] {
      MadeLesson made = MakeLesson(lesson);
      part.Add("text", fmt::format("{}_{}", lesson.form, lesson.id), ".json", made.document.Write());
      RequestAssets(made, lesson.place, part);
    });
    list.push_back({lesson.name, lesson.id, int(lesson.product), lesson.form});
  }
  problems.ThrowIfAny();
  part.Add("text", ListedLesson::listKey, ".json", ToJson(list).Write());
}
CONTENT_KIND(PackLessons, "lessons", "content/lessons", "content/questions", "content/speech/pronunciation.list",
             "src/concepts/LessonList.h", "src/concepts/SpeechKeys.h", "src/concepts/paged/CEStructures.h",
             "src/concepts/paged/elements/ElementSizes.h", "src/concepts/scrolling/ConceptData.h",
             "src/concepts/scrolling/HintSteps.h", "src/concepts/scrolling/PageMetrics.h")

}  // namespace

bool RegisterLessonForm(const std::string& name, LessonForm form) { return Forms().emplace(name, form).second; }

MadeLesson MakeLesson(const Lesson& lesson) {
  if (lesson.lines.empty()) lesson.place.Fail("this lesson is empty", "An *array* is a set of equal rows.");
  if (!Forms().contains(lesson.form)) lesson.place.Fail("there are no " + lesson.form + " lessons", "lesson 1070");
  return Forms().at(lesson.form)(lesson);
}

std::vector<Lesson> ReadLessons(const std::filesystem::path& folder) {
  const LessonConcepts concepts = ReadConcepts();
  LessonReader reader(concepts);
  Problems problems;
  for (const auto& file : FilesBelow(folder, ".txt")) {
    if (file.filename().string().starts_with("glossary-")) continue;
    problems.Try(file.string(), [&] { reader.Read(LinesOf({file})); });
  }
  problems.ThrowIfAny();
  paged::CheckStories(concepts, reader.lessons);
  return std::move(reader.lessons);
}

void RequestAssets(const LessonAssets& assets, const Place& place, PackagePart& part) {
  for (auto& [key, spoken] : assets.clips) part.AddSpokenClip(key, spoken);

  // Clips are recorded under the key that the lesson uses. Sounds and pictures already have a key, such as "cat", so
  // the lesson's "Scrolling/cat" becomes a second one for the same file.
  for (auto& [key, sound] : assets.sounds) part.AddSecondKey("sound", key, sound);
  for (auto& [key, name] : assets.pictures) {
    const bool hasOwnPlace = assets.picturePlaces.contains(name);
    const Place& picturePlace = hasOwnPlace ? assets.picturePlaces.at(name) : place;
    part.UsePicture(name, picturePlace.Name());
    part.AddSecondKey("picture", key, name);
  }
}

}  // namespace lessons
