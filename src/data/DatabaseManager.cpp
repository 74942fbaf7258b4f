#include "data/DatabaseManager.h"

#include "core/BuildSettings.h"
#include "core/Util.h"
#include "data/DatabaseFiles.h"
#include "engine/scenes/Platform.h"
#include "engine/storage/LastingStorage.h"
#include "engine/storage/StoredSettings.h"
#include "engine/tasks/Waits.h"
#include "engine/values/Log.h"

COMPONENT(DatabaseManager)

Ref<DatabaseManager> DatabaseManager::Instance;

namespace {

const std::string usersName = "studentRecords.db";

std::string ContentName() {
  switch (BuildSettings::Instance->productId) {
    case Constants::ENGLISH: return "questionsEnglish.db";
    case Constants::TABLES: return "questionsTables.db";
    case Constants::SPELL: return "questionsSpell.db";
    default: return "questionsMaths.db";
  }
}

// Deletes databases that Android has restored from an earlier installation, because it doesn't restore their settings.
void ForgetRestoredFiles() {
  if (Platform::ThisDevice().kind != Platform::Kind::Android) return;
  DatabaseFiles::Delete(ContentName());
  DatabaseFiles::Delete(usersName);
}

void InstallContentOfThisVersion() {
  const std::string version = Util::GetAppVersionFromProductID(BuildSettings::Instance->productId);
  // This file exists if the package has new questions, but the app still has the same version.
  const std::string mark = ContentName() + ".outdated";
  const bool isOfThisVersion = StoredSettings::GetText("databaseVersion", "0.0.0") == version;
  const bool isThere = DatabaseFiles::Exists(ContentName());
  if (isThere && isOfThisVersion && !DatabaseFiles::Exists(mark)) return;
  if (isThere && DeviceIsFull()) return;  // the remaining space is for the child's work; the next launch tries again
  if (!DatabaseFiles::InstallContent(ContentName())) return;
  StoredSettings::SetText("databaseVersion", version);
  DatabaseFiles::Delete(mark);
}

}  // namespace

void DatabaseManager::Awake() {
  if (Instance) return Destroy(*object);
  Instance = this;
  questionDAO = object->Get<QuestionDAO>();
  studentDAO = object->Get<StudentDAO>();
  InitializeDatabases();
}

Task<void> DatabaseManager::InitializeDatabases() {
  if (StoredSettings::GetNumber("AppOpened") == 0) {
    ForgetRestoredFiles();
    SetStoredSettingsFromLegacyLocalData();
    StoredSettings::SetNumber("AppOpened", 1);
  }
  InstallContentOfThisVersion();
  questionsDatabase = DatabaseFiles::OpenContent(ContentName());
  bool wasDamaged = false;
  studentsDatabase = DatabaseFiles::OpenUsers(usersName, wasDamaged);
  if (!questionsDatabase) Log::Error("There are no questions, because the content database can't be opened");
  if (!studentsDatabase) Log::Error("No work can be saved, because the children's database can't be opened");
  if (!questionsDatabase || !studentsDatabase || DatabaseFiles::LacksItsQuestions(*questionsDatabase, ContentName()) ||
      !DatabaseFiles::CanWrite(usersName))
    trouble = Trouble::CannotStore;
  else if (wasDamaged) trouble = Trouble::ChildrenWereDamaged;

  co_await Until([] { return bool(StudentDAO::Instance); });
  studentDAO->database = studentsDatabase;
  co_await Until([] { return bool(QuestionDAO::Instance); });
  questionDAO->database = questionsDatabase;
}
