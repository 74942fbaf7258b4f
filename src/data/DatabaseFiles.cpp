#include "data/DatabaseFiles.h"

#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "data/AddedContent.h"
#include "data/Attempt.h"
#include "data/DamagedDatabase.h"
#include "data/records/Country.h"
#include "data/records/Parent.h"
#include "data/records/Student.h"
#include "engine/assets/Catalogue.h"
#include "engine/storage/DataFolder.h"
#include "engine/storage/Files.h"
#include "engine/storage/PersistentStorage.h"
#include "engine/storage/StoredSettings.h"

namespace fs = std::filesystem;

namespace {

// Without a data folder, the database only exists in memory.
fs::path WorkingFile(const std::string& name) {
  return DataFolder::Path().empty() ? fs::path(":memory:") : DataFolder::Path() / name;
}

void ThrowIfFailed(const Files::Result<void>& done) {
  if (!done) throw std::runtime_error(done.error());
}

// SQLite would apply leftover journals to any new database with the same name.
void DeleteJournals(const fs::path& file) {
  for (const char* ending : {"-journal", "-wal", "-shm"}) ThrowIfFailed(Files::Delete(file.string() + ending));
}

void DeleteWithJournals(const fs::path& file) {
  DeleteJournals(file);
  ThrowIfFailed(Files::Delete(file));
}

void Copy(const fs::path& from, const fs::path& to) {
  auto content = Files::Read(from);
  if (!content) throw std::runtime_error(content.error());
  ThrowIfFailed(Files::Write(to, *content));
}

// Opens a database and checks all its pages, because SQLite only reads the first one when opening.
std::shared_ptr<Database> OpenIfIntact(const fs::path& file) {
  auto database = std::make_shared<Database>(file);
  if (database->QueryFirst<std::string>("PRAGMA quick_check(1)") != "ok") {
    throw DatabaseError(file.string() + " is damaged", /*fileIsDamaged=*/true);
  }
  return database;
}

}  // namespace

// Tries a small change on a separate connection. Closing the connection undoes the change, so nothing has to be flushed
// to the disk.
bool DatabaseFiles::CanWrite(const std::string& name) {
  if (IsStorageFull()) return false;
  return AttemptToSave("Writing to " + name, [&] {
    Database trial(WorkingFile(name));
    trial.Execute("BEGIN");
    trial.Execute("PRAGMA user_version = 0");
    return true;
  });
}

bool DatabaseFiles::Exists(const std::string& name) {
  return !DataFolder::Path().empty() && Files::Exists(WorkingFile(name));
}

void DatabaseFiles::Delete(const std::string& name) { DeleteWithJournals(WorkingFile(name)); }

// --- The content

namespace {

bool HasPackagedCopy(const std::string& name) {
  return !DataFolder::Path().empty() && Assets::Has(Assets::Kind::Data, name);
}

std::shared_ptr<Database> OpenContentTables(const fs::path& file) {
  auto database = OpenIfIntact(file);
  database->CreateTable<Question>();
  database->CreateTable<Concept>();
  database->CreateTable<ConceptToCountry>();
  database->CreateTable<Country>();
  database->CreateTable<AddedExtra>();
  database->CreateTable<ARE>();
  database->CreateTable<AREToConcept>();
  database->CreateTable<AREToCountry>();
  return database;
}

// Ignores the word lists written by adults, which may be all that's left. Reads a whole question, because SQLite would
// find an ID in the index even if the questions themselves are damaged.
bool HasQuestions(Database& content) {
  const auto firstQuestion = content.FirstRow<Question>(
      "WHERE concept_id NOT IN (SELECT id FROM Concept WHERE type_id = ?)", Constants::Custom);
  return firstQuestion.has_value();
}

// Throws if the new content can't be used, or if the disk is full.
void CompleteNewContent(const fs::path& newFile, const AddedContent& added) {
  const std::shared_ptr<Database> newContent = OpenIfIntact(newFile);
  StoreAddedContent(added, *newContent);
  // After a power cut, the package may be an empty file. SQLite takes that for an empty database.
  if (!HasQuestions(*newContent)) throw std::runtime_error("the package has no questions");
}

// Returns null if the content has to be replaced. Throws if it may open later, for example once the disk has space.
std::shared_ptr<Database> OpenUsableContent(const std::string& name) {
  try {
    auto installed = OpenContentTables(WorkingFile(name));
    const bool isComplete = !HasPackagedCopy(name) || HasQuestions(*installed);
    return isComplete ? installed : nullptr;
  } catch (const DatabaseError& error) {
    if (error.isTemporary) throw;
    Log::Warning("Reinstalling the content database: {}", error.what());
    return nullptr;
  }
}

std::shared_ptr<Database> OpenOrReinstallContent(const std::string& name) {
  auto installed = OpenUsableContent(name);
  if (installed) return installed;
  const bool isReinstalled = DatabaseFiles::InstallContentDatabase(name);
  return isReinstalled ? OpenContentTables(WorkingFile(name)) : nullptr;
}

// Prefers damaged content to the packaged copy, because it also has the assignments and word lists.
std::shared_ptr<Database> OpenReadableContent(const std::string& name) {
  const auto installed = Attempt("Opening the content as it is", std::shared_ptr<Database>(),
                                 [&] { return std::make_shared<Database>(WorkingFile(name)); });
  const bool hasQuestions =
      Attempt("Reading the content as it is", false, [&] { return HasQuestions(Open(installed)); });
  if (hasQuestions || !HasPackagedCopy(name)) return installed;
  return Attempt("Opening the packaged content", installed, [&] {
    return std::make_shared<Database>(Assets::FilePath(Assets::Kind::Data, name), Database::Mode::ReadOnly);
  });
}

}  // namespace

std::string DatabaseFiles::ContentFileName() {
  switch (BuildSettings::Instance->productId) {
    case Constants::ENGLISH: return "questionsEnglish.db";
    case Constants::TABLES: return "questionsTables.db";
    case Constants::SPELL: return "questionsSpell.db";
    default: return "questionsMaths.db";
  }
}

bool DatabaseFiles::InstallContentDatabase(const std::string& name) {
  if (!HasPackagedCopy(name)) return true;
  const fs::path file = WorkingFile(name);
  const fs::path newFile = file.string() + ".packaged";
  try {
    DeleteWithJournals(newFile);  // left behind if the app was killed here last time
    // Comes before the copy, which may fill the disk, because SQLite can need space to undo an unfinished change.
    const AddedContent added = ReadAddedContent(file);
    Copy(Assets::FilePath(Assets::Kind::Data, name), newFile);
    CompleteNewContent(newFile, added);  // if this throws, the old file stays in use
    DeleteJournals(file);
    ThrowIfFailed(Files::Move(newFile, file));
    StoredSettings::Delete("lastQuestionDatabaseCheck");  // downloaded updates are lost, so check again today
    return true;
  } catch (const std::exception& error) {
    Log::Error("The new content could not be installed: {}", error.what());
    std::ignore = Files::Delete(newFile);
    return false;
  }
}

DatabaseFiles::OpenedContent DatabaseFiles::OpenContentDatabase(const std::string& name) {
  auto installed =
      Attempt("Opening the content", std::shared_ptr<Database>(), [&] { return OpenOrReinstallContent(name); });
  if (installed) return {.database = installed, .isInstalled = true};
  Log::Error("Questions may be missing, because the content database can't be opened or repaired");
  return {.database = OpenReadableContent(name), .isInstalled = false};
}

// --- The children and parents

namespace {

std::shared_ptr<Database> OpenUserTables(const fs::path& file) {
  auto database = OpenIfIntact(file);
  database->CreateTable<Student>();
  database->CreateTable<Parent>();
  database->CreateTable<Country>();
  return database;
}

// Skips rows that can't be read. But throws if a row can't be written, such as on a full disk, so that none is lost.
template <class Row>
void CopyReadableRows(Database& damaged, Database& mended) {
  for (Row& row : DamagedDatabase::ReadableRows<Row>(damaged, "family_id")) {
    row.first_name = row.first_name.value_or("");  // the new table doesn't allow NULL
    mended.InsertOrReplace(row);
  }
}

void CopyReadableTables(const fs::path& damaged, const fs::path& mended) {
  const std::shared_ptr<Database> newDatabase = OpenUserTables(mended);
  const auto oldDatabase = Attempt("Opening the damaged database", std::shared_ptr<Database>(),
                                   [&] { return std::make_shared<Database>(damaged, Database::Mode::ReadOnly); });
  if (!oldDatabase) return;
  Transaction transaction(*newDatabase);
  CopyReadableRows<Student>(*oldDatabase, *newDatabase);
  CopyReadableRows<Parent>(*oldDatabase, *newDatabase);
  transaction.Commit();
}

// The damaged file stays where it is until the repaired one is complete. So if the disk is full, or the app is closed
// in the meantime, the next launch tries again.
std::shared_ptr<Database> RepairUserDatabase(const fs::path& file) {
  const fs::path damaged = file.string() + ".damaged";
  const fs::path mended = file.string() + ".mended";
  DeleteWithJournals(damaged);
  DeleteWithJournals(mended);

  std::error_code linkError;
  fs::create_hard_link(file, damaged, linkError);
  const bool canLink = !linkError;  // not every file system has hard links
  if (!canLink) Copy(file, damaged);

  CopyReadableTables(damaged, mended);
  DeleteJournals(file);
  ThrowIfFailed(Files::Move(mended, file));
  return OpenUserTables(file);
}

}  // namespace

DatabaseFiles::OpenedUsers DatabaseFiles::OpenUserDatabase(const std::string& name) {
  const fs::path file = WorkingFile(name);
  const auto users = Attempt("Opening the children's database", OpenedUsers(), [&]() -> OpenedUsers {
    try {
      return {.database = OpenUserTables(file)};
    } catch (const DatabaseError& error) {
      if (!error.fileIsDamaged) throw;
      Log::Warning("Rebuilding the children's database, because it is damaged: {}", error.what());
      return {.database = RepairUserDatabase(file), .wasDamaged = true};
    }
  });
  if (!users.database) Log::Error("No work can be saved, because the children's database can't be opened");
  return users;
}
