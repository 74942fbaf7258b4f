// --lesson NAME shows a sample lesson, or a concept's lesson by its ID. It starts again when it's finished or closed.
#include <stdexcept>

#include "app/SampleRows.h"
#include "app/Trial.h"
#include "concepts/LessonList.h"
#include "engine/assets/Catalogue.h"
#include "engine/objects/Component.h"
#include "engine/values/JsonRecords.h"

static Trial triedLesson;  // RestartLesson opens it again

// Also stores the plan in `triedLesson`.
static Trial PlanLessonTrial(const TrialRequest& request) {
  const auto lessons = FromJson<std::vector<ListedLesson>>(Json::Parse(Assets::LoadText(ListedLesson::listKey).text));
  const auto lesson = std::ranges::find(lessons, request.name, &ListedLesson::name);
  if (lesson == lessons.end()) throw std::runtime_error("content/lessons has no lesson \"" + request.name + "\"");

  const bool isPaged = lesson->form == "paged";
  triedLesson = {.product = SampleRows::products.at(lesson->product - 1),
                 .scene = isPaged ? "ConceptExplanation" : "ScrollingConceptExplanation",
                 .parameters = {.conceptId = lesson->id},
                 .layoutOverrides = {{"Questions", "app/RestartLesson"}, {"MainMenu", "app/RestartLesson"}}};
  return triedLesson;
}
TRIAL("lesson", PlanLessonTrial)

class RestartLesson : public Component {
 public:
  void Start() override { SceneParameters::LoadScene(triedLesson.scene, triedLesson.parameters); }
};
COMPONENT(RestartLesson)
