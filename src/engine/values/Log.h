// Messages for developers: Log::Warning("No picture named {}", key).
// Never log a child's data, a token or the text of a document.
#pragma once

#include <fmt/core.h>

#include <functional>
#include <string>
#include <string_view>

namespace Log {

enum class Level { Info, Warning, Error };

using Sink = std::function<void(Level level, const std::string& line)>;

// Redirects the log to `sink`, and returns the previous sink. With an empty sink, the log goes to stderr.
Sink SetSink(Sink sink);
// Sets the lowest level that is printed to stderr. A sink gets all levels.
void SetMinimumLevel(Level level);

void Write(Level level, fmt::string_view format, fmt::format_args values);

template <class... T>
void Info(fmt::format_string<T...> format, T&&... values) {
  Write(Level::Info, format, fmt::make_format_args(values...));
}
template <class... T>
void Warning(fmt::format_string<T...> format, T&&... values) {
  Write(Level::Warning, format, fmt::make_format_args(values...));
}
template <class... T>
void Error(fmt::format_string<T...> format, T&&... values) {
  Write(Level::Error, format, fmt::make_format_args(values...));
}

}  // namespace Log
