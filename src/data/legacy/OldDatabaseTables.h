// The database file of the previous generation of the app. We only read it.
#pragma once

#include <memory>
#include <string>

#include "engine/storage/Rows.h"

namespace OldDatabaseTables {

struct LegacyUserDefaults {
  int32_t id = 0;
  std::string key, value;
  RECORD(id, key, value)
};

// A row of studentRecords or studentRecords508.
struct StudentRecords {
  int32_t userid = 0;
  std::string studentJSONData;  // the state document, percent-encoded
  RECORD(userid, studentJSONData)
};

std::shared_ptr<Database> OpenLegacyDatabase();  // null if there is no such file; throws if it can't be read

}  // namespace OldDatabaseTables
