#include "Measure.h"

#include <chrono>
#include <cstdlib>
#include <ctime>
#include <fstream>
#include <stdexcept>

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
#include "state/progress/Days.h"

namespace {

// Adds six exercises on each of the last 28 days, because the app doesn't keep any more.
void GiveAYearOfWork() {
  const int product = BuildSettings::Instance->productId, firstConcept = product == 4 ? 5001 : product * 1000 + 1;
  Json days = Json::List();
  for (int day = 0; day < 28; day++) {
    Json exercises = Json::List();
    for (int type : {1, 2, 7, 14, 1, 3}) {
      exercises.Add(Json::Object(
          {{"exerciseTypeId", type}, {"topic", firstConcept + day}, {"points", 9}, {"questionCount", 10}}));
    }
    days.Add(Json::Object({{"unixTimestamp", Days::TodayStart() - day * Days::length}, {"exercises", exercises}}));
  }
  for (auto& [name, value] :
       {std::pair("workDuringWeek", days), {"kelvraAge", Json("8.1")}, {"assessmentDone", Json(true)}}) {
    CurrentStateManager::SetJsonProperty(name, value, "versioned");
  }
}

SceneParameters::Parameters WhatItNeeds(const std::string& scene, SceneParameters::Parameters given) {
  given.showLoadingIndicator = false;
  if (scene.ends_with("ConceptExplanation") && !given.conceptId)
    given.conceptId =
        Trials::Plan({"lesson", scene.starts_with("Scrolling") ? "evens" : "magic-e"}).parameters.conceptId;
  if (scene == "ExerciseIntro" || scene == "Questions" || scene.starts_with("Results")) {
    given.exercise = scene == "ResultsBaseline" ? ExerciseNames::assessment : ExerciseNames::xADay;
    if (given.questions.empty()) given.questions = Trials::Plan({"style", "multiplechoice"}).parameters.questions;
    for (size_t i = 0; scene.starts_with("Results") && i < given.questions.size(); ++i)
      given.responses.push_back({.question = given.questions[i], .timeTaken = 5});
  }
  return given;
}

// Returns true if the scene is complete. Some scenes fill themselves over several frames.
bool SceneStands() {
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
  if (const char* folder = std::getenv("PICTURES"))
    app->GetSceneRenderer().SaveScreenshot(std::string(folder) + "/" + Chars::ReplaceAll(benchmarkName, "/", "-") +
                                           ".png");
}

bool BenchedApp::Frame(double seconds) {
  if (!std::exchange(countsDrawings, true)) {
    FrameLoop::SetDrawCallback([this] {
      app->GetSceneRenderer().Draw();
      app->GetWindow().WaitForDriver();
      hasDrawn = true;
    });
  }
  hasDrawn = false;
  app->RunFrame(seconds);
  return hasDrawn;
}

void BenchedApp::Wait(double seconds) {
  for (; seconds > 0; seconds -= 0.1) Frame(0.1);
}

void BenchedApp::RunUntil(const std::function<bool()>& isDone) {
  for (int frame = 0; !isDone(); ++frame) {
    if (frame > 20 * secondOfFrames) throw std::runtime_error("timed out");
    Frame();
  }
}

int BenchedApp::PicturesAtRest() {
  Wait(5);
  int pictures = 0;
  for (int frame = 0; frame < 5 * secondOfFrames; ++frame) pictures += Frame();
  return pictures;
}

void BenchedApp::Load(const std::string& scene, SceneParameters::Parameters parameters) {
  SceneParameters::LoadScene(scene, WhatItNeeds(scene, std::move(parameters)));
  RunUntil(SceneStands);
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
  int frame = 0, drawn = 0;
  double milliseconds = 0;
  const std::clock_t start = std::clock();
  for (auto _ : state) {
    bool hasDrawn = false;
    const double taken = MillisecondsOf([&] {
      change(frame++);
      hasDrawn = app.Frame();
    });
    if (hasDrawn) ++drawn, milliseconds += taken;
  }
  if (drawn * 2 < frame) return state.SkipWithError("nothing moves");
  state.counters["ms"] = milliseconds / drawn;
  state.counters["processor"] = ProcessorMillisecondsSince(start) / drawn;
}

void MeasureLongest(benchmark::State& state, const std::function<void()>& round, const std::function<void()>& before) {
  double longest = 0, processor = 0;
  for (auto _ : state) {
    if (before) before();
    const std::clock_t start = std::clock();
    longest = std::max(longest, MillisecondsOf(round));
    processor = std::max(processor, ProcessorMillisecondsSince(start));
  }
  state.counters["ms"] = longest;
  state.counters["processor"] = processor;
}
