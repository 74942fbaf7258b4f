#include "concepts/scrolling/PageFixture.h"

#include "engine/values/JsonRecords.h"
#include "state/SceneParameters.h"
#include "tools/content/lessons/LessonForms.h"

ScrollingPageFixture::ScrollingPageFixture(const std::string& product)
    : product(product),
      app({.product = product, .dataFolder = folder.path, .firstScene = "ScrollingConceptExplanation"}) {
  app.EmptyScenesExcept({"ScrollingConceptExplanation"});
  app.Wait(2);
  page = ConceptConstants::ConceptManager();
}

ConceptData ScrollingPageFixture::LessonOf(const std::string& lines, bool isMaths) {
  const std::string text = fmt::format("sample test, {}: A test\n{}", isMaths ? "maths" : "english", lines);
  lessons::LessonReader reader;
  reader.Read(LinesOfText(text, "test"));
  return FromJson<ConceptData>(lessons::MakeLesson(reader.lessons.at(0)).document);
}

void ScrollingPageFixture::Load(const std::string& document) {
  constexpr int conceptId = 9000;  // no packaged lesson has this ID
  page->LoadLesson(conceptId, Task<TextAsset>::Finished(TextAsset{"test", document}));
}

void ScrollingPageFixture::Open(const ConceptData& lesson) {
  Load(ToJson(lesson).Write());
  ASSERT_TRUE(WaitForLesson(app));
}
