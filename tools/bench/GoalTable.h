// Prints one line for each benchmark: its figure beside its goal from goals.txt.
#pragma once

#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include <fstream>
#include <sstream>
#include <string>
#include <vector>

class GoalTable : public benchmark::BenchmarkReporter {
 public:
  bool ReportContext(const Context&) override {
    std::ifstream file("tools/bench/goals.txt");
    for (std::string line; std::getline(file, line);)
      if (Goal goal; !line.starts_with('#') && std::istringstream(line) >> goal.name >> goal.most)
        goals.push_back(goal);
    fmt::print("{:<46}{:>13}{:>10}\n", "", "measured", "goal");
    return true;
  }

  void ReportRuns(const std::vector<Run>& runs) override {
    for (const Run& run : runs) {
      const std::string name = run.run_name.function_name;
      if (run.error_occurred) fmt::print("{:<46} failed: {}\n", name, run.error_message);
      else Print(name, FigureOf(run), run.counters.contains("megabytes") ? "MB" : "ms");
      std::fflush(stdout);
    }
  }

 private:
  struct Goal {
    std::string name;
    double most = 0;
  };
  std::vector<Goal> goals;

  static double FigureOf(const Run& run) {
    for (const char* counter : {"megabytes", "best_ms"})
      if (run.counters.contains(counter)) return run.counters.at(counter).value;
    return 1000 * run.real_accumulated_time / double(run.iterations);
  }

  void Print(const std::string& name, double figure, const char* unit) const {
    fmt::print("{:<46}{:>10.{}f} {}", name, figure, figure < 0.1 ? 4 : figure < 10 ? 2 : 0, unit);
    for (const Goal& goal : goals)
      if (name.starts_with(goal.name)) return fmt::print("{:>10}{}\n", goal.most, figure > goal.most ? "  missed" : "");
    fmt::print("\n");
  }
};
