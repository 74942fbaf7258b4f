// Prints one line for each benchmark, with its figure next to the goal from goals.txt.
#pragma once

#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include <fstream>
#include <sstream>
#include <string>
#include <vector>

class GoalTable : public benchmark::BenchmarkReporter {
 public:
  std::string firstError;  // the first error in the log; it makes the benchmark's figure invalid
  bool hasFailed = false;

  GoalTable() {
    std::ifstream file("tools/bench/goals.txt");
    for (std::string line; std::getline(file, line);) {
      if (line.starts_with('#')) continue;
      Goal goal;
      std::istringstream words(line);
      words >> goal.name >> goal.most;
      if (words) goals.push_back(goal);
    }
  }

  static void PrintHead() { fmt::print("{:<44}{:>10}{:>17}{:>23}\n", "", "measured", "goal", "all threads"); }
  void PrintFailure(const std::string& name, const std::string& why) {
    fmt::print("{:<44}  failed: {}\n", name, why);
    hasFailed = true;
  }

  bool ReportContext(const Context&) override { return true; }
  void ReportRuns(const std::vector<Run>& runs) override {
    for (const Run& run : runs) {
      const std::string error = ErrorOf(run).empty() ? firstError : ErrorOf(run);
      if (error.empty()) Print(run);
      else PrintFailure(run.run_name.function_name, error);
    }
  }

 private:
  struct Goal {
    std::string name;
    double most = 0;
  };
  std::vector<Goal> goals;

  // In Debian 13's version of the library, this member has another name.
  static std::string ErrorOf(const auto& run) {
    if constexpr (requires { run.error_message; }) return run.error_message;
    else return run.skip_message;
  }

  // A benchmark that measures its figure itself leaves it in a counter, which is named after its unit.
  static std::pair<double, std::string> FigureOf(const Run& run) {
    for (const char* unit : {"ms", "MB", "pictures"})
      if (run.counters.contains(unit)) return {run.counters.at(unit).value, unit};
    return {1000 * run.real_accumulated_time / double(run.iterations), "ms"};
  }

  static int DecimalsOf(double figure, const std::string& unit) {
    if (unit == "pictures" || figure >= 10) return 0;
    if (unit == "ms" && figure < 0.1) return 4;
    return 2;
  }

  void Print(const Run& run) const {
    const std::string& name = run.run_name.function_name;
    const auto [figure, unit] = FigureOf(run);
    std::string line = fmt::format("{:<44}{:>10.{}f} {:<8}", name, figure, DecimalsOf(figure, unit), unit);

    const auto goal = std::ranges::find_if(goals, [&](const Goal& each) { return name.starts_with(each.name); });
    if (goal != goals.end()) {
      const bool isMissed = figure > goal->most;
      line += fmt::format("{:>8}{}", goal->most, isMissed ? "  missed" : "");
    }
    if (run.counters.contains("processor"))
      line = fmt::format("{:<79}{:>12.1f} ms", line, run.counters.at("processor").value);

    line.erase(line.find_last_not_of(' ') + 1);
    fmt::print("{}\n", line);
  }
};
