// The file of the app's previous generation. It is only read.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/storage/Rows.h"

namespace OldDatabaseTables {

struct LegacyUserDefaults {
  int32_t id = 0;
  std::string key, value;
  RECORD(id, key, value)
};

// Of studentRecords and studentRecords508.
struct StudentRecords {
  int32_t userid = 0;
  std::string studentJSONData;  // the state document, percent-encoded
  RECORD(userid, studentJSONData)
};

std::shared_ptr<Database> OpenFile();  // none when there is no such file. Throws when it can't be read

}  // namespace OldDatabaseTables
