// Wrappers that catch the exceptions of database operations.
//
//   return Attempt("GetStudentsCount", 0, [&] { return Open(database).QueryFirst<int>(…).value(); });
#pragma once

#include <exception>
#include <memory>
#include <string_view>

#include "engine/storage/Rows.h"
#include "engine/values/Log.h"

// Returns the result of `work`. If it throws, logs the error and returns the fallback.
template <class Result>
Result Attempt(std::string_view operation, Result fallback, auto work) {
  try {
    return work();
  } catch (const std::exception& error) {
    Log::Info("{}: {}", operation, error.what());
    return fallback;
  }
}

// Returns whether `work` succeeded. An exception is logged as an error, because somebody's work may be lost.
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
