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

void MemoryAboveAnEmptyWindow(benchmark::State& state) {
  for (auto _ : state) {
    double empty = MegabytesOfEmptyWindow();
    auto folder = std::filesystem::temp_directory_path() / "kelvra-bench";
    auto app = StartApp({.dataFolder = folder,
                         .layoutFolder = "src",
                         .firstScene = "Gallery",
                         .moreScenes = {{"Gallery", "gallery/Gallery"}},
                         .width = 1280,
                         .height = 800,
                         .window = Window::Kind::Offscreen});
    for (int i = 0; i < 10; i++) app->RunFrame(1 / 60.0);
    app->GetWindow().WaitForDriver();
    state.counters["megabytes"] = PrivateMegabytes() - empty;
  }
}

BENCHMARK(MemoryAboveAnEmptyWindow)->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK(StartToFirstPicture)->Iterations(20)->Unit(benchmark::kMillisecond);

}  // namespace

int ShowFirstPicture() {
  auto folder = std::filesystem::temp_directory_path() / "kelvra-bench";
  auto app = StartApp({.dataFolder = folder, .width = 1280, .height = 800, .window = Window::Kind::Offscreen});
  app->RunFrame(0);
  app->GetWindow().WaitForDriver();
  _exit(0);
}
