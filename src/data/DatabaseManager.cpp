#include "data/DatabaseManager.h"

#include "core/BuildSettings.h"
#include "core/Util.h"
#include "data/DatabaseFiles.h"
#include "engine/scenes/Platform.h"
#include "engine/storage/PersistentStorage.h"
#include "engine/storage/StoredSettings.h"
#include "engine/values/Log.h"

COMPONENT(DatabaseManager)

Ref<DatabaseManager> DatabaseManager::Instance;

namespace {

using DatabaseFiles::ContentFileName;

const std::string usersFileName = "studentRecords.db";

// Deletes databases that Android has restored from an earlier installation, because it doesn't restore their settings.
void DeleteRestoredFiles() {
  if (Platform::ThisDevice().kind != Platform::Kind::Android) return;
  DatabaseFiles::Delete(ContentFileName());
  DatabaseFiles::Delete(usersFileName);
}

// Created by tools/program/prepare.sh if the package has new questions, but the app still has the same version.
std::string OutdatedFlagName() { return ContentFileName() + ".outdated"; }

void InstallContentOfThisVersion() {
  const std::string version = Util::GetAppVersionFromProductID(BuildSettings::Instance->productId);
  const bool isInstalled = DatabaseFiles::Exists(ContentFileName());
  const bool isUpToDate =
      StoredSettings::GetText("databaseVersion", "0.0.0") == version && !DatabaseFiles::Exists(OutdatedFlagName());
  if (isInstalled && isUpToDate) return;
  if (isInstalled && IsStorageFull()) return;  // the remaining space is for the child's work; the next launch retries

  const bool hasSucceeded = DatabaseFiles::InstallContentDatabase(ContentFileName());
  if (!hasSucceeded) return;
  StoredSettings::SetText("databaseVersion", version);
  DatabaseFiles::Delete(OutdatedFlagName());
}

}  // namespace

void DatabaseManager::Awake() {
  if (Instance) return Destroy(*object);
  Instance = this;
  questionDAO = object->Get<QuestionDAO>();
  studentDAO = object->Get<StudentDAO>();
  InitializeDatabases();
}

void DatabaseManager::InitializeDatabases() {
  const bool isFirstLaunch = StoredSettings::GetNumber("AppOpened") == 0;
  if (isFirstLaunch) {
    DeleteRestoredFiles();
    SetStoredSettingsFromLegacyLocalData();
    StoredSettings::SetNumber("AppOpened", 1);
  }

  InstallContentOfThisVersion();
  const auto content = DatabaseFiles::OpenContentDatabase(ContentFileName());
  const auto users = DatabaseFiles::OpenUserDatabase(usersFileName);

  // If the content can't be installed, the likely reason is a full device.
  const bool canStore = content.isInstalled && users.database && DatabaseFiles::CanWrite(usersFileName);
  if (!canStore) startupProblem = StartupProblem::CannotStore;
  else if (users.wasDamaged) startupProblem = StartupProblem::UserDatabaseWasDamaged;

  questionsDatabase = content.database;
  studentsDatabase = users.database;
  questionDAO->database = questionsDatabase;
  studentDAO->database = studentsDatabase;
}
