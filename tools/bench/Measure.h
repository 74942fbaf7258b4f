// Helpers for benchmarks that measure something other than the mean time of their rounds.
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

inline constexpr int framesPerSecond = 60;

// Runs the real app without a display, offline, with a child who has worked for a year. Each benchmark has its own
// process, so nothing is cleaned up. If the environment variable PICTURES names a folder, it saves a picture of what
// was measured.
class BenchedApp {
 public:
  explicit BenchedApp(const std::string& product = "maths");
  explicit BenchedApp(std::unique_ptr<Application> started) : app(std::move(started)) {}
  ~BenchedApp();

  // Runs one frame, and waits until it's fully drawn. Returns false if there was nothing to draw.
  bool Frame(double seconds = 1.0 / framesPerSecond);
  void Wait(double seconds);  // runs long frames, to save time
  void RunUntil(const std::function<bool()>& isDone);
  int PicturesAtRest();  // counts the pictures in five seconds in which nobody does anything
  // Opens a scene, and runs until the first frame in which it's complete. The scene gets what it needs to show
  // something, such as questions or a lesson.
  void Load(const std::string& scene, SceneParameters::Parameters parameters = {});
  // Opens a scene in the same way, and waits until everything in it has come to rest.
  void Open(const std::string& scene, SceneParameters::Parameters parameters = {});

  Application& Get() { return *app; }

  static inline std::string benchmarkName;

 private:
  std::unique_ptr<Application> app;
  bool hasDrawn = false;  // in the current frame
  bool notesDrawings = false;

  void NoteDrawings();
};

// Returns the ID of the product's first concept.
inline int FirstConceptOf(int productId) {
  const bool isSpelling = productId == 4;
  return isSpelling ? 5001 : productId * 1000 + 1;
}

double MillisecondsOf(const std::function<void()>& work);
double OwnMegabytes();  // memory of this process that isn't backed by a file

// Measures the mean of the frames that draw, and the processor time of all threads. Fails if most frames draw nothing.
void MeasureFrames(benchmark::State& state, BenchedApp& app, const std::function<void(int frame)>& change);
// Measures the longest round, which is usually the first. A child has to wait for that one, too.
void MeasureLongest(benchmark::State& state, const std::function<void()>& round,
                    const std::function<void()>& before = {});
