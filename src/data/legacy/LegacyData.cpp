// Imports data from the previous generation of the app. If anything is wrong with its file, nothing is imported.
#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "data/Attempt.h"
#include "data/DatabaseManager.h"
#include "data/legacy/OldDatabaseTables.h"
#include "data/legacy/OldWorkRecords.h"
#include "engine/storage/DataFolder.h"
#include "engine/storage/Files.h"
#include "engine/storage/StoredSettings.h"
#include "engine/web/WebRequest.h"

using namespace OldDatabaseTables;

std::shared_ptr<Database> OldDatabaseTables::OpenLegacyDatabase() {
  auto file = DataFolder::Path() / "localData.vqz";
  return Files::Exists(file) ? std::make_shared<Database>(file, Database::Mode::ReadOnly) : nullptr;
}

void DatabaseManager::SetStoredSettingsFromLegacyLocalData() {
  Attempt("Importing the last sign-in", false, [] {
    const auto legacy = OpenLegacyDatabase();
    if (!legacy || legacy->Columns("userDefaults").empty()) return false;
    const auto lastSignIn =
        legacy->QueryFirst<LegacyUserDefaults>("SELECT * FROM userDefaults WHERE key = ?", "lastLoginUserType");
    const bool isKnownType = lastSignIn && (lastSignIn->value == "student" || lastSignIn->value == "parent");
    if (!isKnownType) return false;
    StoredSettings::SetText("lastLoginType", lastSignIn->value);
    return true;
  });
}

// Maths and times tables share a table, and so do English and spelling.
static std::string OldTableOfProduct() {
  const bool isMathsOrTables =
      BuildSettings::IsCurrentProduct(Constants::MATHS) || BuildSettings::IsCurrentProduct(Constants::TABLES);
  return isMathsOrTables ? "studentRecords508" : "studentRecords";
}

Json StudentDAO::GetCurrentStateFromOldAppDatabase(int32_t userId) {
  return Attempt("Importing an old document", Json(), [&]() -> Json {
    if (!coronaLocalData) coronaLocalData = OpenLegacyDatabase();
    if (!coronaLocalData) return {};
    const std::string table = OldTableOfProduct();
    if (coronaLocalData->Columns(table).empty()) return {};

    const auto record =
        coronaLocalData->QueryFirst<StudentRecords>("SELECT * FROM " + table + " WHERE userid = ?", userId);
    if (!record || record->studentJSONData.empty()) return {};
    const Json document = Json::Parse(Web::Unescape(record->studentJSONData));
    return document.IsObject() ? document : Json();
  });
}
