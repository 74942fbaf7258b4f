// Lines for the developer: Log::Warning("No picture named {}", key).
// Never pass a child's data, a token or the text of a document.
#pragma once

#include <fmt/core.h>

#include <functional>
#include <string>
#include <string_view>

namespace Log {

enum class Level { Info, Warning, Error };

using Sink = std::function<void(Level level, const std::string& line)>;

// Sends all further lines to `sink` and gives the one before; an empty sink is the standard error stream.
Sink SetSink(Sink sink);
// Without a sink, lines below this level are not printed.
void PrintFrom(Level level);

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
