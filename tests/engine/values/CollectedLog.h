// Collects log lines while it exists, for tests that expect some.
#pragma once

#include <vector>

#include "engine/values/Log.h"

class CollectedLog {
 public:
  std::vector<std::string> infos, warnings, errors;

  CollectedLog() {
    before = Log::SetSink([this](Log::Level level, const std::string& line) {
      (level == Log::Level::Error ? errors : level == Log::Level::Warning ? warnings : infos).push_back(line);
    });
  }
  ~CollectedLog() { Log::SetSink(std::move(before)); }
  CollectedLog(const CollectedLog&) = delete;

 private:
  Log::Sink before;
};
