// Installs, checks and repairs the files of the two databases. `name` is always the name of such a file.
#pragma once

#include <memory>
#include <string>

#include "engine/storage/Rows.h"

namespace DatabaseFiles {

// Returns false if nothing can be saved in this database, for example because the disk is full or the folder is
// read-only. Opening and reading it may still work.
bool CanWrite(const std::string& name);
bool Exists(const std::string& name);
void Delete(const std::string& name);

std::string ContentFileName();  // the current product's content, such as "questionsMaths.db"

// Replaces the installed content with the packaged copy. If that fails, keeps the old one and returns false. A product
// without a packaged copy starts empty.
bool InstallContentDatabase(const std::string& name);

struct OpenedContent {
  std::shared_ptr<Database> database;  // null if there's nothing that can be opened
  bool isInstalled = false;            // false if the installed content is unusable, and can't be replaced now
};
// Installs the content again if it's damaged, or if its questions are missing. If that fails, usually because the disk
// is full, opens whatever has readable questions. That may be the packaged copy, in which nothing can be saved.
OpenedContent OpenContentDatabase(const std::string& name);

struct OpenedUsers {
  std::shared_ptr<Database> database;  // null if it can't be opened
  bool wasDamaged = false;
};
// Sets a damaged database aside, and copies everything readable to a new one.
OpenedUsers OpenUserDatabase(const std::string& name);

}  // namespace DatabaseFiles
