// --lesson NAME shows a sample lesson, or a concept's lesson by its ID. It starts again when it's finished or closed.
#include <algorithm>
#include <stdexcept>

#include "app/SampleRows.h"
#include "app/Trial.h"
#include "concepts/LessonList.h"
#include "engine/objects/Component.h"

static Trial TrialOfLesson(const ListedLesson& lesson) {
  const bool isPaged = lesson.form == "paged";
  return {.product = SampleRows::products.at(lesson.product - 1),  // in the order of their IDs, which begin with 1
          .scene = isPaged ? "ConceptExplanation" : "ScrollingConceptExplanation",
          .parameters = {.conceptId = lesson.id},
          .layoutOverrides = {{"Questions", "app/RestartLesson"}, {"MainMenu", "app/RestartLesson"}}};
}

static Trial triedLesson;  // RestartLesson opens it again

static Trial PlanLessonTrial(const TrialRequest& request) {
  const std::vector<ListedLesson> lessons = ReadLessonList();
  const auto lesson = std::ranges::find(lessons, request.name, &ListedLesson::name);
  if (lesson == lessons.end()) throw std::runtime_error("content/lessons has no lesson \"" + request.name + "\"");
  triedLesson = TrialOfLesson(*lesson);
  return triedLesson;
}
TRIAL("lesson", PlanLessonTrial)

class RestartLesson : public Component {
 public:
  void Start() override { SceneParameters::LoadScene(triedLesson.scene, triedLesson.parameters); }
};
COMPONENT(RestartLesson)
