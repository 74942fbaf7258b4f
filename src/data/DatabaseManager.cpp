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

// Missing questions count, too: installing them has failed, and a full device is the likely reason.
bool AreDatabasesUsable(const std::shared_ptr<Database>& questions, const std::shared_ptr<Database>& students) {
  if (!questions) Log::Error("Questions may be missing, because the content database can't be opened or repaired");
  if (!students) Log::Error("No work can be saved, because the children's database can't be opened");
  return questions && students && !DatabaseFiles::IsMissingQuestions(*questions, ContentFileName()) &&
         DatabaseFiles::CanWrite(usersFileName);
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
  questionsDatabase = DatabaseFiles::OpenContentDatabase(ContentFileName());
  bool wasDamaged = false;
  studentsDatabase = DatabaseFiles::OpenUserDatabase(usersFileName, wasDamaged);
  if (!AreDatabasesUsable(questionsDatabase, studentsDatabase)) startupProblem = StartupProblem::CannotStore;
  else if (wasDamaged) startupProblem = StartupProblem::UserDatabaseWasDamaged;
  // On a full disk, content can't be repaired or replaced. Until there's space, children use what can be read.
  if (!questionsDatabase) questionsDatabase = DatabaseFiles::OpenReadableContentDatabase(ContentFileName());

  studentDAO->database = studentsDatabase;
  questionDAO->database = questionsDatabase;
}
