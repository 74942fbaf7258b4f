// The files under the two databases: how they are installed, checked and mended.
#pragma once

#include <memory>
#include <string>

#include "engine/storage/Rows.h"

namespace DatabaseFiles {

// Puts the packaged copy in the place of the working one. False, with the old one still there, if that fails; a
// product without a packaged copy begins empty.
bool InstallContent(const std::string& name);

// Open and with all tables; none when it can't be opened. A content database that is damaged or has no questions is
// installed again. A damaged user database is put aside, and what can still be read goes into a new one.
std::shared_ptr<Database> OpenContent(const std::string& name);
std::shared_ptr<Database> OpenUsers(const std::string& name, bool& wasDamaged);
bool LacksItsQuestions(Database& content, const std::string& name);  // although a packaged copy exists

// Also false when the disk is full or the folder read-only: opening and reading still work then.
bool CanWrite(const std::string& name);
bool Exists(const std::string& name);
void Delete(const std::string& name);

}  // namespace DatabaseFiles
