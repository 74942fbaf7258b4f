// The ways to take a figure. Without one of them, it is the mean time of a benchmark's rounds.
//
//   BenchedApp app("maths");
//   app.Open("Pet");
//   MeasureFrames(state, app, [&](int frame) { … });
#pragma once

#include <benchmark/benchmark.h>

#include <functional>
#include <memory>
#include <string>

#include "app/App.h"
#include "state/SceneParameters.h"

inline constexpr int secondOfFrames = 60;

// The real app without a display, offline, with a child who has worked for a year. It has a process to itself, so
// nothing is tidied up. With PICTURES=FOLDER it leaves a picture of what was measured.
class BenchedApp {
 public:
  explicit BenchedApp(const std::string& product = "maths");
  explicit BenchedApp(std::unique_ptr<Application> started) : app(std::move(started)) {}
  ~BenchedApp();

  bool Frame(double seconds = 1.0 / secondOfFrames);  // to the last pixel; true if it has drawn
  void Wait(double seconds);                          // in long frames
  void RunUntil(const std::function<bool()>& isDone);
  int PicturesAtRest();  // in five seconds in which nobody does anything
  // Up to the first frame in which the scene stands. It gets what it needs to show something: questions, a lesson.
  void Load(const std::string& scene, SceneParameters::Parameters parameters = {});
  void Open(const std::string& scene, SceneParameters::Parameters parameters = {});  // and lets it come to rest

  Application& Get() { return *app; }

  static inline std::string benchmarkName;

 private:
  std::unique_ptr<Application> app;
  bool hasDrawn = false, countsDrawings = false;
};

double MillisecondsOf(const std::function<void()>& work);
double OwnMegabytes();  // of this process: what no file stands behind

// The mean of the frames that draw, and the processor time of all threads. Fails when most of them draw nothing.
void MeasureFrames(benchmark::State& state, BenchedApp& app, const std::function<void(int frame)>& change);
// The longest round, which mostly is the first: a child waits for that one too.
void MeasureLongest(benchmark::State& state, const std::function<void()>& round,
                    const std::function<void()>& before = {});
