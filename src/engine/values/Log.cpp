#include "engine/values/Log.h"

#include <cstdio>
#include <utility>

namespace {

Log::Sink& LogSink() {
  // Never freed, because something may still be logged while the program exits.
  static auto* sink = new Log::Sink;
  return *sink;
}

Log::Level minPrintedLevel = Log::Level::Info;

void LogToStream(Log::Level level, const std::string& line) {
  if (level < minPrintedLevel) return;
  static constexpr const char* names[] = {"info", "warning", "ERROR"};
  std::fprintf(stderr, "%s: %s\n", names[int(level)], line.c_str());
}

}  // namespace

void Log::SetMinimumLevel(Level level) { minPrintedLevel = level; }

Log::Sink Log::SetSink(Sink sink) { return std::exchange(LogSink(), std::move(sink)); }

void Log::Write(Level level, fmt::string_view format, fmt::format_args values) {
  std::string line = fmt::vformat(format, values);
  // Call a copy, because the sink may replace itself.
  if (Sink sink = LogSink()) {
    sink(level, line);
  } else {
    LogToStream(level, line);
  }
}
