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

namespace {

// Decodes sequences such as "%C3%A9". Anything else stays as it is.
std::string DecodePercents(const std::string& text) {
  auto isHexDigit = [](char character) { return isxdigit(static_cast<unsigned char>(character)) != 0; };
  std::string decoded;
  size_t i = 0;
  while (i < text.size()) {
    const bool isByte = text[i] == '%' && i + 2 < text.size() && isHexDigit(text[i + 1]) && isHexDigit(text[i + 2]);
    if (isByte) {
      decoded += char(std::stoi(text.substr(i + 1, 2), nullptr, 16));
      i += 3;
    } else {
      decoded += text[i];
      i += 1;
    }
  }
  return decoded;
}

// Maths and times tables share a table, and so do English and spelling.
std::string OldTableOfProduct() {
  const bool isMathsOrTables =
      BuildSettings::IsCurrentProduct(Constants::MATHS) || BuildSettings::IsCurrentProduct(Constants::TABLES);
  return isMathsOrTables ? "studentRecords508" : "studentRecords";
}

}  // namespace

Json StudentDAO::GetCurrentStateFromOldAppDatabase(int32_t userId) {
  return Attempt("Importing an old document", Json(), [&]() -> Json {
    if (!coronaLocalData) coronaLocalData = OpenLegacyDatabase();
    if (!coronaLocalData) return {};
    const std::string table = OldTableOfProduct();
    if (coronaLocalData->Columns(table).empty()) return {};

    const auto record =
        coronaLocalData->QueryFirst<StudentRecords>("SELECT * FROM " + table + " WHERE userid = ?", userId);
    if (!record || record->studentJSONData.empty()) return {};
    const Json document = Json::Parse(DecodePercents(record->studentJSONData));
    return document.IsObject() ? document : Json();
  });
}
