// Runs every benchmark in its own process, so that none finds what another has loaded, freed or left behind.
#include <benchmark/benchmark.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstring>

#include "GoalTable.h"
#include "Measure.h"
#include "StartBench.h"
#include "app/Connections.h"
#include "core/Deployment.h"
#include "engine/values/Log.h"

void RegisterSceneBenchmarks();
void RegisterStyleBenchmarks();

static void SetOption(std::string option) {
  char program[] = "bench";
  char* words[] = {program, option.data()};
  int count = 2;
  benchmark::Initialize(&count, words);
}

static std::vector<std::string> ChosenBenchmarks() {
  GoalTable list;
  std::stringstream lines;
  list.SetOutputStream(&lines);
  SetOption("--benchmark_list_tests=true");
  benchmark::RunSpecifiedBenchmarks(&list);
  SetOption("--benchmark_list_tests=false");
  std::vector<std::string> names;
  for (std::string name; std::getline(lines, name);) names.push_back(name);
  return names;
}

[[noreturn]] static void RunAndExit(const std::string& fullName, GoalTable& table) {
  Log::SetSink([&](Log::Level level, const std::string& line) {
    if (level == Log::Level::Error && table.firstError.empty()) table.firstError = line;
  });
  try {
    benchmark::RunSpecifiedBenchmarks(&table, "^" + fullName + "$");
  } catch (const std::exception& error) {
    table.PrintFailure(BenchedApp::benchmarkName, error.what());
  }
  std::exit(table.hasFailed);
}

// Returns false if the benchmark fails. Missing a goal isn't a failure.
static bool RunInOwnProcess(const std::string& fullName) {
  GoalTable table;
  const std::string name = fullName.substr(0, fullName.find("/iterations:"));
  BenchedApp::benchmarkName = name;  // the app saves its picture under this name
  std::fflush(stdout);               // or the new process would print the same lines again
  const pid_t process = fork();
  const bool isNewProcess = process == 0;
  if (isNewProcess) RunAndExit(fullName, table);
  if (process < 0) {
    table.PrintFailure(name, "can't start a process");
    return false;
  }

  int status = 0;
  waitpid(process, &status, 0);
  if (WIFSIGNALED(status)) table.PrintFailure(name, strsignal(WTERMSIG(status)));
  return status == 0 && !table.hasFailed;
}

int main(int count, char** words) {
  // Makes sure that no benchmark uses a real backend.
  Deployment::Get() = {.encryptionKey = std::string(32, 'a'), .encryptionIV = std::string(16, 'b')};
  Log::SetMinimumLevel(Log::Level::Error);

  // To measure how long the app takes to start, a benchmark runs this program again, as the app.
  const bool isAppToMeasure = count > 2 && words[1] == firstPictureOption;
  if (isAppToMeasure) {
    const char* dataFolder = words[2];
    return ShowFirstPicture(dataFolder);
  }

  RegisterSceneBenchmarks();
  RegisterStyleBenchmarks();
  SetOption("--benchmark_filter=-FirstRun");  // it takes minutes, so it only runs if asked for
  benchmark::Initialize(&count, words);
  if (benchmark::ReportUnrecognizedArguments(count, words)) return 2;

  ConnectProgressHooks();  // the app does this when it starts, but some benchmarks choose questions without starting it
  GoalTable::PrintHead();
  bool allHaveRun = true;
  for (const std::string& name : ChosenBenchmarks()) {
    const bool hasRun = RunInOwnProcess(name);
    if (!hasRun) allHaveRun = false;
  }
  return allHaveRun ? 0 : 1;
}
