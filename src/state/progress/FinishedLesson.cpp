#include "state/progress/FinishedLesson.h"

#include <cstdlib>

#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/Days.h"

static constexpr StateKey<Json> finishedLesson{"finishedLesson", productSection};

// Returns null if the child hasn't finished this concept's lesson in the last week.
static Json RecentLesson(int conceptId) {
  constexpr int daysToRemember = 7;
  const Json lesson = CurrentStateManager::GetJsonProperty(finishedLesson);
  const int64_t age = Days::Today() - lesson.Get<int64_t>("day", 0);  // negative if the clock was set back
  const bool isRecent = std::abs(age) <= daysToRemember;
  const bool isSameConcept = lesson.Get("conceptId", 0) == conceptId;
  return isRecent && isSameConcept ? lesson : Json();
}

void FinishedLesson::Remember() {
  const Json lesson = Json::Object({{"conceptId", SceneParameters::conceptId},
                                    {"stars", SceneParameters::conceptStars},
                                    {"maxStars", SceneParameters::conceptMaxStars},
                                    {"starsOnFirstAttempt", SceneParameters::conceptStarsOnFirstAttempt},
                                    {"seconds", SceneParameters::conceptTimeTaken},
                                    {"day", Days::Today()}});
  CurrentStateManager::SetJsonProperty(finishedLesson, lesson);
  UserManager::SaveStudentSoon();
}

void FinishedLesson::Forget() {
  const bool isRemembered = !RecentLesson(SceneParameters::conceptId).IsNull();
  if (!isRemembered) return;
  CurrentStateManager::RemoveJsonProperty(finishedLesson);
  UserManager::SaveStudentSoon();  // the results don't save an exercise that went wrong
}

void FinishedLesson::OpenLessonOrQuestions(SceneParameters::Parameters next) {
  const Json lesson = RecentLesson(next.conceptId);
  if (lesson.IsNull()) return SceneParameters::LoadScene("ScrollingConceptExplanation", next);

  next.conceptStars = lesson.Get("stars", 0);
  next.conceptMaxStars = lesson.Get("maxStars", 0);
  next.conceptStarsOnFirstAttempt = lesson.Get("starsOnFirstAttempt", 0);
  next.conceptTimeTaken = lesson.Get("seconds", 0);
  next.conceptType = Constants::ConceptType::Scrolling;
  SceneParameters::LoadScene("Questions", next);
}
