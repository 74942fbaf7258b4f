// Measures lessons: how long a page takes to appear, a frame while one scrolls, and how long the builder takes for all.
#include <cmath>
#include <cstdlib>
#include <filesystem>

#include "Measure.h"
#include "concepts/paged/PreExerciseManager.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "engine/objects/Stage.h"
#include "engine/storage/Files.h"
#include "tests/support/TemporaryFolder.h"

namespace {

void PagedLessonTurnsAPage(benchmark::State& state) {
  BenchedApp app("spell");
  app.Open("ConceptExplanation");
  const auto screen = Stage::Scene().GetInSubtree<PreExerciseManager>();
  const auto turn = [&] {
    const int index = screen->conceptManager->PageIndex();
    const int nextIndex = (index + 1) % screen->conceptManager->PageCount();
    screen->ChangePage(nextIndex - index);
    const bool hasDrawn = app.Frame();
    const bool hasTurned = screen->conceptManager->PageIndex() != index;
    if (!hasDrawn || !hasTurned) throw std::runtime_error("the page doesn't turn");
  };
  const auto waitForPageToSettle = [&] { app.Wait(1); };
  MeasureLongest(state, turn, /*before=*/waitForPageToSettle);
}

// Measures how long the page takes to fill after the scene has loaded. A lesson consists of frames with elements, and
// the page adds one of them each time the app draws. Lessons differ in length, so the figure is for 30 of these frames.
void ScrollingLessonFillsItsPage(benchmark::State& state) {
  BenchedApp app;
  app.Load("ScrollingConceptExplanation");
  constexpr double shortestFrame = 1000.0 / framesPerSecond;
  double milliseconds = 0;
  for (auto _ : state) {
    while (!ConceptConstants::ConceptManager()->ConceptLoaded && milliseconds < 10'000) {
      const double frame = MillisecondsOf([&] { app.Frame(); });
      milliseconds += std::max(shortestFrame, frame);
    }
  }
  size_t frames = 0;
  for (const CDLayout& layout : ConceptConstants::ConceptManager()->conceptData.layouts)
    frames += layout.frames.size() + layout.tableCellFrames.size();
  state.counters["ms"] = milliseconds * 30 / double(frames);
}

void ScrollingLessonScrolls(benchmark::State& state) {
  BenchedApp app;
  app.Open("ScrollingConceptExplanation");
  const Ref<ScrollingConceptManager> page = ConceptConstants::ConceptManager();
  page->conceptTitleModal->ClosePopup(false);
  page->sections.clear();  // otherwise, the page would stop at locked sections
  app.Wait(1);
  MeasureFrames(state, app, [&](int frame) {
    page->scrollView->SetVerticalPosition(0.5f + 0.5f * std::cos(float(frame) * 0.02f));
  });
}

// Copies the lists of all other parts, so that the builder treats them as up to date and only builds the lessons.
void BuildAllLessons(benchmark::State& state) {
  namespace fs = std::filesystem;
  const TemporaryFolder copy;
  for (const fs::path& part : fs::directory_iterator(Files::ContentFolder())) {
    if (!fs::is_directory(part) || part.filename() == "lessons") continue;
    fs::create_directory(copy.path / part.filename());
    for (const char* list : {"listing", "wishes"})
      if (fs::exists(part / list)) fs::copy(part / list, copy.path / part.filename());
  }
  const fs::path builder = Files::ProgramFolder() / "content-builder";
  const std::string command = fmt::format("'{}' '{}' --no-speech >/dev/null", builder.string(), copy.path.string());
  for (auto _ : state)
    if (std::system(command.c_str()) != 0) return state.SkipWithError("content-builder failed");
}

BENCHMARK(PagedLessonTurnsAPage)->Iterations(10);
BENCHMARK(ScrollingLessonFillsItsPage)->Iterations(1);
BENCHMARK(ScrollingLessonScrolls)->Iterations(200);
BENCHMARK(BuildAllLessons)->Iterations(1);

}  // namespace
