// From the start of the process to the first picture of the app, and the memory that it has then.
#include "StartBench.h"

#include <SDL.h>
#include <benchmark/benchmark.h>
#include <spawn.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "BestTime.h"
#include "app/App.h"
#include "engine/values/Log.h"

namespace {

double PrivateMegabytes() {
  std::ifstream file("/proc/self/smaps_rollup");
  double kilobytes = 0, all = 0;
  for (std::string word; file >> word;)
    if (word.starts_with("Private_") && file >> kilobytes) all += kilobytes;
  return all / 1024;
}

// What any program needs that opens a window with OpenGL and draws one rectangle.
double MegabytesOfEmptyWindow() {
  Window window("bench", 1280, 800, Window::Kind::Offscreen);
  SDL_SetRenderDrawColor(window.Driver(), 0, 0, 0, 255);
  SDL_RenderFillRect(window.Driver(), nullptr);
  window.Present();
  window.WaitForDriver();
  return PrivateMegabytes();
}

void StartToFirstPicture(benchmark::State& state) {
  double processorSeconds = 1e9;
  BestTime best(state);
  for (auto _ : state) {
    char program[] = "/proc/self/exe";
    std::string option(firstPictureOption);
    char* words[] = {program, option.data(), nullptr};
    int status = 1;
    rusage used = {};
    best.Measure([&] {
      pid_t child = 0;
      if (posix_spawn(&child, program, nullptr, nullptr, words, environ) == 0) wait4(child, &status, 0, &used);
    });
    if (status != 0) return state.SkipWithError("the app does not start");
    auto seconds = [](timeval time) { return double(time.tv_sec) + double(time.tv_usec) / 1e6; };
    processorSeconds = std::min(processorSeconds, seconds(used.ru_utime) + seconds(used.ru_stime));
  }
  state.counters["least_cpu_ms"] = processorSeconds * 1000;
}

void MeasureMemory(benchmark::State& state, const char* figure) {
  for (auto _ : state) {
    const std::string program = std::filesystem::read_symlink("/proc/self/exe");
    FILE* child = popen(fmt::format("'{}' {} {}", program, memoryOption, figure).c_str(), "r");
    double megabytes = 0;
    const bool hasFigure = child && std::fscanf(child, "%lf", &megabytes) == 1;
    if (!child || pclose(child) != 0 || !hasFigure) return state.SkipWithError("the app does not start");
    state.counters["megabytes"] = megabytes;
  }
}
void MemoryAboveAnEmptyWindow(benchmark::State& state) { MeasureMemory(state, "start"); }
void MemoryOfTheLargestScene(benchmark::State& state) { MeasureMemory(state, "largest"); }
void MemoryGrowthIn500SceneChanges(benchmark::State& state) { MeasureMemory(state, "growth"); }

BENCHMARK(MemoryAboveAnEmptyWindow)->Iterations(1);
BENCHMARK(MemoryOfTheLargestScene)->Iterations(1);
BENCHMARK(MemoryGrowthIn500SceneChanges)->Iterations(1);
BENCHMARK(StartToFirstPicture)->Iterations(20)->Unit(benchmark::kMillisecond);

}  // namespace

int ShowFirstPicture() {
  auto folder = std::filesystem::temp_directory_path() / "kelvra-bench";
  auto app = StartApp({.dataFolder = folder, .width = 1280, .height = 800, .window = Window::Kind::Offscreen});
  app->RunFrame(0);
  app->GetWindow().WaitForDriver();
  _exit(0);
}

// "start": the first screen; "largest": the most in any scene; "growth": from the second round through the scenes on.
int PrintMemoryFigure(std::string_view figure) {
  Log::SetSink([](Log::Level, const std::string&) {});
  const double empty = MegabytesOfEmptyWindow();
  auto app = StartApp({.dataFolder = Trials::MakeDataFolder(),
                       .firstScene = figure == "start" ? "Splash" : "MainMenu",
                       .window = Window::Kind::Offscreen});
  auto megabytesAfter = [&](int frames) {
    for (int i = 0; i < frames; i++) app->RunFrame(0.1);
    app->GetWindow().WaitForDriver();
    return PrivateMegabytes() - empty;
  };
  double now = megabytesAfter(50), most = now, settled = now;
  const std::vector<std::string> scenes = {"Pet",          "BakeryBlast", "MainMenu", "MathsExplosion",
                                           "HungryDonkey", "MonkeyMania"};
  const size_t changes = figure == "start" ? 0 : figure == "largest" ? scenes.size() : 504;
  for (size_t i = 1; i <= changes; ++i) {
    Scenes::Load(scenes[i % scenes.size()]);
    most = std::max(most, now = megabytesAfter(5));
    if (i == 2 * scenes.size()) settled = now;
  }
  fmt::print("{}\n", figure == "growth" ? now - settled : most);
  return 0;
}
