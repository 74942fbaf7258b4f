// Database operations that never fail towards their caller.
//
//   return Attempt("GetStudentsCount", 0, [&] { return Open(database).QueryFirst<int>(…).value(); });
#pragma once

#include <exception>
#include <memory>
#include <string_view>
#include <utility>

#include "engine/storage/Rows.h"
#include "engine/values/Log.h"

// The work's result, or the fallback after a line in the log.
template <class Result>
Result Attempt(std::string_view operation, Result fallback, auto work) {
  try {
    return work();
  } catch (const std::exception& error) {
    Log::Info("{}: {}", operation, error.what());
    return fallback;
  }
}

// Whether the work succeeded. Somebody's work may be lost when it doesn't, so that is an error.
bool AttemptToSave(std::string_view operation, auto work) {
  try {
    return work();
  } catch (const std::exception& error) {
    Log::Error("{}: {}", operation, error.what());
    return false;
  }
}

inline Database& Open(const std::shared_ptr<Database>& database) {
  if (!database) throw DatabaseError("the database is not open yet");
  return *database;
}
