#include <benchmark/benchmark.h>

#include "StartBench.h"
#include "StyleBench.h"
#include "app/Connections.h"

int main(int count, char** words) {
  if (count > 1 && std::string_view(words[1]) == firstPictureOption) return ShowFirstPicture();
  RegisterStyleBenchmarks();
  benchmark::Initialize(&count, words);
  if (benchmark::ReportUnrecognizedArguments(count, words)) return 1;
  ConnectProgress();
  benchmark::RunSpecifiedBenchmarks();
}
