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

using namespace OldDatabaseTables;

std::shared_ptr<Database> OldDatabaseTables::OpenLegacyDatabase() {
  auto file = DataFolder::Path() / "localData.vqz";
  return Files::Exists(file) ? std::make_shared<Database>(file, Database::Mode::ReadOnly) : nullptr;
}

void DatabaseManager::SetStoredSettingsFromLegacyLocalData() {
  Attempt("Importing the last sign-in", false, [] {
    auto legacy = OpenLegacyDatabase();
    if (!legacy || legacy->Columns("userDefaults").empty()) return false;
    auto last = legacy->QueryFirst<LegacyUserDefaults>("SELECT * FROM userDefaults WHERE key = ?", "lastLoginUserType");
    if (!last || (last->value != "student" && last->value != "parent")) return false;
    StoredSettings::SetText("lastLoginType", last->value);
    return true;
  });
}

namespace {

// Decodes sequences such as "%C3%A9". Anything else stays as it is.
std::string DecodePercents(const std::string& text) {
  std::string decoded;
  for (size_t i = 0; i < text.size(); ++i) {
    bool isByte = text[i] == '%' && i + 2 < text.size() && isxdigit((unsigned char)text[i + 1]) &&
                  isxdigit((unsigned char)text[i + 2]);
    decoded += isByte ? char(std::stoi(text.substr(i + 1, 2), nullptr, 16)) : text[i];
    if (isByte) i += 2;
  }
  return decoded;
}

}  // namespace

Json StudentDAO::GetCurrentStateFromOldAppDatabase(int32_t userId) {
  return Attempt("Importing an old document", Json(), [&]() -> Json {
    if (!coronaLocalData) coronaLocalData = OpenLegacyDatabase();
    if (!coronaLocalData) return {};
    int product = BuildSettings::Instance->productId;
    bool isMaths = product == Constants::MATHS || product == Constants::TABLES;
    std::string table = isMaths ? "studentRecords508" : "studentRecords";
    if (coronaLocalData->Columns(table).empty()) return {};
    auto record = coronaLocalData->QueryFirst<StudentRecords>("SELECT * FROM " + table + " WHERE userid = ?", userId);
    if (!record || record->studentJSONData.empty()) return {};
    Json document = Json::Parse(DecodePercents(record->studentJSONData));
    return document.IsObject() ? document : Json();
  });
}
