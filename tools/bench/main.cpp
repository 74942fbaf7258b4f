#include <benchmark/benchmark.h>

#include <cstdio>

#include "GoalTable.h"
#include "StartBench.h"
#include "StyleBench.h"
#include "app/Connections.h"
#include "engine/values/Log.h"

int main(int count, char** words) {
  if (count > 1 && std::string_view(words[1]) == firstPictureOption) return ShowFirstPicture();
  if (count > 2 && std::string_view(words[1]) == memoryOption) return PrintMemoryFigure(words[2]);
  // Every question writes lines of information, which would drown the figures.
  Log::SetSink([](Log::Level level, const std::string& line) {
    if (level == Log::Level::Error) std::fprintf(stderr, "%s\n", line.c_str());
  });
  RegisterStyleBenchmarks();
  benchmark::Initialize(&count, words);
  if (benchmark::ReportUnrecognizedArguments(count, words)) return 1;
  ConnectProgress();
  GoalTable table;
  benchmark::RunSpecifiedBenchmarks(&table);
}
