#include "Measure.h"

#include <chrono>
#include <cstdlib>
#include <ctime>
#include <fstream>
#include <stdexcept>

#include "FourWeeks.h"
#include "concepts/paged/PreExerciseManager.h"
#include "core/BuildSettings.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/FrameLoop.h"
#include "engine/scenes/Platform.h"
#include "engine/values/Chars.h"
#include "engine/values/Random.h"
#include "exercise/ExerciseManager.h"
#include "learningzone/LearningZone.h"
#include "state/ExerciseNames.h"
#include "state/document/CurrentStateManager.h"

namespace {

// Makes the child one who has worked for a year.
void GiveAYearOfWork() {
  const int firstConcept = FirstConceptOf(BuildSettings::Instance->productId);
  for (auto& [name, value] : {std::pair("workDuringWeek", FourWeeksOfWork(firstConcept)),
                              {"kelvraAge", Json("8.1")},
                              {"assessmentDone", Json(true)}}) {
    CurrentStateManager::SetJsonProperty(name, value, productSection);
  }
}

// Adds questions and, for the results screens, their answers.
void AddExercise(const std::string& scene, SceneParameters::Parameters& parameters) {
  parameters.exercise = scene == "ResultsBaseline" ? ExerciseNames::assessment : ExerciseNames::xADay;
  if (parameters.questions.empty())
    parameters.questions = Trials::Plan({"style", "multiplechoice"}).parameters.questions;
  if (!scene.starts_with("Results")) return;
  for (const Question& question : parameters.questions)
    parameters.responses.push_back({.question = question, .timeTaken = 5});
}

// Returns the parameters, with whatever else the scene needs to show something.
SceneParameters::Parameters Completed(const std::string& scene, SceneParameters::Parameters parameters) {
  parameters.showLoadingIndicator = false;
  const bool isLesson = scene.ends_with("ConceptExplanation");
  if (isLesson && !parameters.conceptId) {
    const std::string lesson = scene.starts_with("Scrolling") ? "evens" : "magic-e";
    parameters.conceptId = Trials::Plan({"lesson", lesson}).parameters.conceptId;
  }
  const bool hasExercise = scene == "ExerciseIntro" || scene == "Questions" || scene.starts_with("Results");
  if (hasExercise) AddExercise(scene, parameters);
  return parameters;
}

// Some scenes fill themselves over several frames.
bool IsSceneComplete() {
  SceneObject& scene = Stage::Scene();
  if (Scenes::IsLoading()) return false;
  if (auto zone = scene.GetInSubtree<LearningZone>(true)) return zone->sceneLoaded;
  if (auto screen = scene.GetInSubtree<ExerciseManager>()) return bool(screen->questionStyle);
  if (auto lesson = scene.GetInSubtree<PreExerciseManager>()) return lesson->conceptManager->canvas->Opacity() > 0;
  return true;
}

double ProcessorMillisecondsSince(std::clock_t start) { return 1000.0 * double(std::clock() - start) / CLOCKS_PER_SEC; }

}  // namespace

BenchedApp::BenchedApp(const std::string& product) {
  Random::Seed(1);
  Platform::OverrideReachability(Platform::Reachability::None);
  bool isSignedIn = false;
  app = StartApp({.product = product,
                  .dataFolder = Trials::MakeTemporaryDataFolder(),
                  .firstScene = "",
                  .window = Window::Kind::Offscreen,
                  .whenSignedIn = [&] { isSignedIn = true; }});
  BuildSettings::Instance->disableWalkthroughs = true;
  RunUntil([&] { return isSignedIn; });
  GiveAYearOfWork();
  Wait(3);
}

BenchedApp::~BenchedApp() {
  const char* const folder = std::getenv("PICTURES");
  if (!folder) return;
  const std::string name = Chars::ReplaceAll(benchmarkName, "/", "-");
  app->GetSceneRenderer().SaveScreenshot(std::string(folder) + "/" + name + ".png");
}

void BenchedApp::NoteDrawings() {
  FrameLoop::SetDrawCallback([this] {
    app->GetSceneRenderer().Draw();
    app->GetWindow().WaitForDriver();
    hasDrawn = true;
  });
  notesDrawings = true;
}

bool BenchedApp::Frame(double seconds) {
  if (!notesDrawings) NoteDrawings();
  hasDrawn = false;
  app->RunFrame(seconds);
  return hasDrawn;
}

void BenchedApp::Wait(double seconds) {
  for (; seconds > 0; seconds -= 0.1) Frame(0.1);
}

void BenchedApp::RunUntil(const std::function<bool()>& isDone) {
  for (int frame = 0; !isDone(); ++frame) {
    if (frame > 20 * framesPerSecond) throw std::runtime_error("timed out");
    Frame();
  }
}

int BenchedApp::PicturesAtRest() {
  Wait(5);
  int pictures = 0;
  for (int frame = 0; frame < 5 * framesPerSecond; ++frame) {
    const bool isNewPicture = Frame();
    if (isNewPicture) ++pictures;
  }
  return pictures;
}

void BenchedApp::Load(const std::string& scene, SceneParameters::Parameters parameters) {
  SceneParameters::LoadScene(scene, Completed(scene, std::move(parameters)));
  RunUntil(IsSceneComplete);
  if (Scenes::Active() != scene)
    throw std::runtime_error("expected the scene " + scene + ", but got " + Scenes::Active());
}

void BenchedApp::Open(const std::string& scene, SceneParameters::Parameters parameters) {
  Load(scene, std::move(parameters));
  Wait(4);
}

double MillisecondsOf(const std::function<void()>& work) {
  const auto start = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

double OwnMegabytes() {
  std::ifstream file("/proc/self/smaps_rollup");
  double kilobytes = 0;
  for (std::string word; file >> word;)
    if (word == "Anonymous:") file >> kilobytes;
  return kilobytes / 1024;
}

void MeasureFrames(benchmark::State& state, BenchedApp& app, const std::function<void(int frame)>& change) {
  int frames = 0;
  int drawn = 0;
  double milliseconds = 0;
  const std::clock_t start = std::clock();
  for (auto _ : state) {
    bool hasDrawn = false;
    const double taken = MillisecondsOf([&] {
      change(frames);
      hasDrawn = app.Frame();
    });
    ++frames;
    if (!hasDrawn) continue;
    ++drawn;
    milliseconds += taken;
  }
  if (drawn * 2 < frames) return state.SkipWithError("nothing moves");
  state.counters["ms"] = milliseconds / drawn;
  state.counters["processor"] = ProcessorMillisecondsSince(start) / drawn;
}

void MeasureLongest(benchmark::State& state, const std::function<void()>& round, const std::function<void()>& before) {
  double longest = 0;
  double processor = 0;
  for (auto _ : state) {
    if (before) before();
    const std::clock_t start = std::clock();
    longest = std::max(longest, MillisecondsOf(round));
    processor = std::max(processor, ProcessorMillisecondsSince(start));
  }
  state.counters["ms"] = longest;
  state.counters["processor"] = processor;
}
