// Collects log lines while it exists, for tests that expect some.
#pragma once

#include <vector>

#include "engine/values/Log.h"

class CollectedLog {
 public:
  std::vector<std::string> infos, warnings, errors;

  CollectedLog() {
    sinkBefore = Log::SetSink([this](Log::Level level, const std::string& line) { LinesOf(level).push_back(line); });
  }
  ~CollectedLog() { Log::SetSink(std::move(sinkBefore)); }
  CollectedLog(const CollectedLog&) = delete;

 private:
  std::vector<std::string>& LinesOf(Log::Level level) {
    if (level == Log::Level::Error) return errors;
    if (level == Log::Level::Warning) return warnings;
    return infos;
  }

  Log::Sink sinkBefore;
};
