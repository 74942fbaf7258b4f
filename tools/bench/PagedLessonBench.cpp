// How long the child waits for a paged lesson of five pages and for its next page, and what a frame of it costs.
#include <benchmark/benchmark.h>

#include "BestTime.h"
#include "app/App.h"
#include "concepts/paged/PreExerciseManager.h"
#include "core/BuildSettings.h"
#include "engine/objects/Stage.h"
#include "engine/storage/DataFolder.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"

namespace {

class BenchedLesson {
 public:
  BenchedLesson() { Run(120); }
  ~BenchedLesson() {
    app.reset();
    UserManager::NullParentAndStudent(true);
    SceneParameters::loader = {};
    SceneParameters::LoadScene("");
    DataFolder::Use("");
    *BuildSettings::Instance = settingsBefore;
  }

  void Run(int frames) {
    while (frames-- > 0) app->RunFrame(1 / 60.0);
  }
  Ref<PreExerciseManager> Screen() { return Stage::Scene().GetBelow<PreExerciseManager>(); }

 private:
  BuildSettings settingsBefore = *BuildSettings::Instance;
  std::unique_ptr<Application> app =
      StartApp({.trial = TrialRequest{"lesson", "magic-e"}, .window = Window::Kind::Offscreen});
};

// From the request for its scene to the first frame with its first page.
void PagedLessonStands(benchmark::State& state) {
  BenchedLesson lesson;
  BestTime best(state);
  for (auto _ : state) {
    best.Measure([&] {
      const Ref<PreExerciseManager> before = lesson.Screen();
      SceneParameters::LoadScene("ConceptExplanation",
                                 {.conceptId = SceneParameters::conceptId, .showLoadingIndicator = false});
      while (before || lesson.Screen()->conceptManager->canvas->Opacity() == 0) lesson.Run(1);
    });
    state.PauseTiming();
    lesson.Run(60);
    state.ResumeTiming();
  }
}
BENCHMARK(PagedLessonStands)->Unit(benchmark::kMillisecond);

// With its frame, which is as dear as any frame of the lesson.
void PagedLessonTurnsAPage(benchmark::State& state) {
  BenchedLesson lesson;
  BestTime best(state);
  const Ref<PreExerciseManager> screen = lesson.Screen();
  for (auto _ : state) {
    best.Measure([&] {
      const int index = screen->conceptManager->PageIndex();
      screen->ChangePage((index + 1) % screen->conceptManager->PageCount() - index);
      lesson.Run(1);
    });
  }
}
BENCHMARK(PagedLessonTurnsAPage)->Unit(benchmark::kMillisecond);

}  // namespace
