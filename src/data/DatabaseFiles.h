// Installs, checks and repairs the files of the two databases.
#pragma once

#include <memory>
#include <string>

#include "engine/storage/Rows.h"

namespace DatabaseFiles {

std::string ContentFileName();  // the current product's content, such as "questionsMaths.db"

// Replaces the working copy with the packaged one. If that fails, keeps the old one and returns false. A product
// without a packaged copy starts empty.
bool InstallContentDatabase(const std::string& name);

// Open a database with all its tables, or return null if that fails. Damaged or empty content is installed again. A
// damaged user database is set aside, and everything readable is copied to a new one.
std::shared_ptr<Database> OpenContentDatabase(const std::string& name);
std::shared_ptr<Database> OpenUserDatabase(const std::string& name, bool& wasDamaged);
// Opens damaged content as it is, because most of its questions can still be read. If that fails, opens the packaged
// copy, in which nothing can be saved. Returns null if neither can be opened.
std::shared_ptr<Database> OpenReadableContentDatabase(const std::string& name);
// Returns true if there are no questions, except in word lists written by adults, although a packaged copy exists.
bool IsMissingQuestions(Database& content, const std::string& name);

// Returns false if nothing can be saved in this database, for example because the disk is full or the folder is
// read-only. Opening and reading it may still work.
bool CanWrite(const std::string& name);
bool Exists(const std::string& name);
void Delete(const std::string& name);

}  // namespace DatabaseFiles
