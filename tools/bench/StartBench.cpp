// Measures the time from the start of the process to the first picture and the first screen, and the app's own memory.
#include "StartBench.h"

#include <SDL.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <thread>

#include "Measure.h"
#include "core/Deployment.h"
#include "flow/overlays/LoadingIndicator.h"
#include "services/program/WebServer.h"
#include "tests/support/TemporaryFolder.h"

namespace {

Window::Kind OnTheDisplayIfAny() {
  const bool hasDisplay = std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY");
  return hasDisplay ? Window::Kind::Shown : Window::Kind::Offscreen;
}

std::unique_ptr<Application> StartAsAChildDoes(const std::string& dataFolder) {
  return StartApp({.dataFolder = dataFolder, .window = OnTheDisplayIfAny()});
}

bool FirstScreenTakesATap() { return Scenes::Active() == "Login" && !LoadingIndicator::Instance->IsShowing(); }

void StartToFirstPicture(benchmark::State& state) {
  std::string program = "/proc/self/exe";
  std::string option(firstPictureOption);
  std::string folder = Trials::MakeTemporaryDataFolder();
  char* arguments[] = {program.data(), option.data(), folder.data(), nullptr};
  // Keeps another window open, as on a desktop. Without one, Xvfb would restart each time the app ends.
  const Window neighbour("bench", 64, 64, OnTheDisplayIfAny());
  for (auto _ : state) {
    pid_t child = 0;
    int status = 1;
    const bool hasStarted = posix_spawn(&child, arguments[0], nullptr, nullptr, arguments, environ) == 0;
    if (hasStarted) wait(&status);
    if (status != 0) return state.SkipWithError("the app does not start");
  }
}

// Runs in real time, because most of it is the animation of the loading overlay.
void FirstPictureToFirstScreen(benchmark::State& state) {
  const TemporaryFolder folder;
  Services::Service service({.folder = folder.path});
  Services::WebServer server(service, 0);
  Deployment::Get() = Deployment::Get().WithDefaultHost(server.Address().c_str());
  BenchedApp app(StartAsAChildDoes(Trials::MakeTemporaryDataFolder()));
  app.Frame(0);
  auto lastFrame = std::chrono::steady_clock::now();
  MeasureLongest(state, [&] {
    for (int frame = 0; !FirstScreenTakesATap(); ++frame) {
      if (frame > 20 * framesPerSecond) return state.SkipWithError("the first screen never appeared");
      std::this_thread::sleep_until(lastFrame + std::chrono::microseconds(1'000'000 / framesPerSecond));
      const auto now = std::chrono::steady_clock::now();
      const std::chrono::duration<double> seconds = now - lastFrame;
      lastFrame = now;
      app.Frame(seconds.count());
    }
  });
}

double MegabytesOnTheFirstScreen() {
  BenchedApp app(StartAsAChildDoes(Trials::MakeTemporaryDataFolder()));
  app.RunUntil(FirstScreenTakesATap);
  app.Wait(2);
  return OwnMegabytes();
}

void MemoryOnTheFirstScreen(benchmark::State& state) {
  for (auto _ : state) state.counters["MB"] = MegabytesOnTheFirstScreen();
}

// Subtracts what any program needs to open a window with OpenGL and draw one rectangle.
void MemoryAboveAnEmptyWindow(benchmark::State& state) {
  auto megabytesOfEmptyWindow = [] {
    Window window("bench", 1280, 727, OnTheDisplayIfAny());
    SDL_RenderFillRect(window.Driver(), nullptr);
    window.Present();
    window.WaitForDriver();
    return OwnMegabytes();
  };
  const double empty = megabytesOfEmptyWindow();
  for (auto _ : state) state.counters["MB"] = MegabytesOnTheFirstScreen() - empty;
}

// Opens all scenes of the product, and returns the most memory that the app has used in any of them.
double MegabytesOfARound(BenchedApp& app, double secondsInEach) {
  double most = 0;
  for (const SceneEntry& scene : Scenes::List()) {
    if (scene.name == "Splash") continue;
    app.Load(scene.name);
    app.Wait(secondsInEach);
    most = std::max(most, OwnMegabytes());
  }
  return most;
}

void MemoryOfTheLargestScene(benchmark::State& state, const char* product) {
  BenchedApp app(product);
  for (auto _ : state) state.counters["MB"] = std::max(MegabytesOfARound(app, 3), MegabytesOfARound(app, 3));
}

// Only counts from the fourth round on, because the first ones load what's kept on purpose, such as fonts and
// templates.
void MemoryGrowthIn500SceneChanges(benchmark::State& state) {
  BenchedApp app;
  double megabytesBefore = 0;
  for (int round = 0; round < 3; ++round) megabytesBefore = std::max(megabytesBefore, MegabytesOfARound(app, 0.2));

  const size_t changesInARound = Scenes::List().size() - 1;
  double megabytesAfter = 0;
  for (auto _ : state) {
    for (size_t changes = 0; changes < 500; changes += changesInARound) megabytesAfter = MegabytesOfARound(app, 0.2);
  }
  state.counters["MB"] = std::max(0.0, megabytesAfter - megabytesBefore);
}

BENCHMARK(StartToFirstPicture)->Iterations(10);
BENCHMARK(FirstPictureToFirstScreen)->Iterations(1);
BENCHMARK(MemoryOnTheFirstScreen)->Iterations(1);
BENCHMARK(MemoryAboveAnEmptyWindow)->Iterations(1);
BENCHMARK_CAPTURE(MemoryOfTheLargestScene, maths, "maths")->Iterations(1);
BENCHMARK_CAPTURE(MemoryOfTheLargestScene, english, "english")->Iterations(1);
BENCHMARK_CAPTURE(MemoryOfTheLargestScene, tables, "tables")->Iterations(1);
BENCHMARK_CAPTURE(MemoryOfTheLargestScene, spell, "spell")->Iterations(1);
BENCHMARK(MemoryGrowthIn500SceneChanges)->Iterations(1);

}  // namespace

int ShowFirstPicture(const std::string& dataFolder) {
  BenchedApp app(StartAsAChildDoes(dataFolder));
  _exit(app.Frame(0) ? 0 : 1);
}
