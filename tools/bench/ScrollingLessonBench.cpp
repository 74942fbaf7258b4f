// How long the child waits for the scene of a scrolling lesson and for its page, and what a frame costs while it
// scrolls.
#include <benchmark/benchmark.h>

#include <cmath>

#include "BestTime.h"
#include "app/App.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "engine/storage/DataFolder.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"

namespace {

// A sample of about thirty frames.
class BenchedPage {
 public:
  BenchedPage() { Run(180); }
  ~BenchedPage() {
    app.reset();
    UserManager::NullParentAndStudent(true);
    SceneParameters::loader = {};
    SceneParameters::LoadScene("");
    DataFolder::Use("");
  }

  void Run(int frames) {
    while (frames-- > 0) app->RunFrame(1 / 60.0);
  }
  void LoadScene() {
    const Ref<ScrollingConceptManager> before = ConceptConstants::ConceptManager();
    SceneParameters::LoadScene("ScrollingConceptExplanation",
                               {.conceptId = SceneParameters::conceptId, .showLoadingIndicator = false});
    while (before) Run(1);
  }
  int FinishPage() {
    int frames = 0;
    for (; !ConceptConstants::ConceptManager()->ConceptLoaded; frames++) Run(1);
    return frames;
  }

 private:
  std::unique_ptr<Application> app =
      StartApp({.trial = TrialRequest{"lesson", "evens"}, .window = Window::Kind::Offscreen});
};

// best_ms is the scene alone. The page comes `frames` later.
void ScrollingLessonStands(benchmark::State& state) {
  BenchedPage lesson;
  BestTime best(state);
  for (auto _ : state) {
    best.Measure([&] { lesson.LoadScene(); });
    state.counters["frames"] = lesson.FinishPage();
  }
}
BENCHMARK(ScrollingLessonStands)->Unit(benchmark::kMillisecond);

void ScrollingLessonScrolls(benchmark::State& state) {
  BenchedPage lesson;
  BestTime best(state);
  const Ref<ScrollingConceptManager> page = ConceptConstants::ConceptManager();
  page->conceptTitleModal->ClosePopup(false);
  page->sections.clear();
  float phase = 0;
  for (auto _ : state) {
    best.Measure([&] {
      page->scrollView->SetVerticalPosition(0.5f + 0.5f * std::cos(phase += 0.02f));
      lesson.Run(1);
    });
  }
}
BENCHMARK(ScrollingLessonScrolls)->Unit(benchmark::kMillisecond);

}  // namespace
