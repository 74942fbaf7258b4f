#include "data/DatabaseFiles.h"

#include "data/Attempt.h"
#include "data/records/AddedExtra.h"
#include "data/records/Country.h"
#include "data/records/Parent.h"
#include "data/records/Student.h"
#include "engine/assets/Catalogue.h"
#include "engine/storage/DataFolder.h"
#include "engine/storage/Files.h"

namespace fs = std::filesystem;

namespace {

// Without a data folder nothing is stored.
fs::path WorkingFile(const std::string& name) {
  return DataFolder::Path().empty() ? fs::path(":memory:") : DataFolder::Path() / name;
}

void Expect(const Files::Result<void>& done) {
  if (!done) throw std::runtime_error(done.error());
}

// SQLite would play what stands in them into whatever database has this name.
void DeleteJournals(const fs::path& file) {
  for (const char* ending : {"-journal", "-wal", "-shm"}) Expect(Files::Delete(file.string() + ending));
}

// Opening looks at the first page only; this reads them all.
std::shared_ptr<Database> OpenSound(const fs::path& file) {
  auto database = std::make_shared<Database>(file);
  if (database->QueryFirst<std::string>("PRAGMA quick_check(1)") != "ok") {
    throw DatabaseError(file.string() + " is damaged", true);
  }
  return database;
}

std::shared_ptr<Database> OpenContentTables(const fs::path& file) {
  auto database = OpenSound(file);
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

std::shared_ptr<Database> OpenUserTables(const fs::path& file) {
  auto database = OpenSound(file);
  database->CreateTable<Student>();
  database->CreateTable<Parent>();
  database->CreateTable<Country>();
  return database;
}

// One by one, since a list ends with nothing at the first damaged place.
template <class Row>
void SaveRows(Database& damaged, Database& mended) {
  const std::string next = "SELECT id FROM " + std::string(Row::tableName) + " WHERE id > ? ORDER BY id LIMIT 1";
  Attempt("Reading a damaged table", false, [&] {
    std::optional<int32_t> id = -1;
    while ((id = damaged.QueryFirst<int32_t>(next, *id))) {
      Attempt("Reading a damaged row", false, [&] {
        mended.InsertOrReplace(damaged.Find<Row>(*id).value());
        return true;
      });
    }
    return true;
  });
}

std::shared_ptr<Database> MendUsers(const fs::path& file) {
  fs::path damaged = file.string() + ".damaged";
  Expect(Files::Move(file, damaged));
  DeleteJournals(file);
  auto mended = OpenUserTables(file);
  Attempt("Opening the damaged database", false, [&] {
    Database old(damaged, Database::Mode::ReadOnly);
    SaveRows<Student>(old, *mended);
    SaveRows<Parent>(old, *mended);
    return true;
  });
  return mended;
}

}  // namespace

namespace DatabaseFiles {

bool Exists(const std::string& name) { return !DataFolder::Path().empty() && Files::Exists(WorkingFile(name)); }

void Delete(const std::string& name) {
  fs::path file = WorkingFile(name);
  DeleteJournals(file);
  Expect(Files::Delete(file));
}

bool InstallContent(const std::string& name) {
  if (DataFolder::Path().empty() || !Assets::Has(Assets::Kind::Data, name)) return true;
  fs::path file = WorkingFile(name), beside = file.string() + ".packaged";
  try {
    auto packaged = Files::Read(Assets::FileOf(Assets::Kind::Data, name));
    if (!packaged) throw std::runtime_error(packaged.error());
    Expect(Files::Write(beside, *packaged));
    OpenSound(beside);
    DeleteJournals(file);
    Expect(Files::Move(beside, file));
    return true;
  } catch (const std::exception& error) {
    Log::Error("The new content could not be installed: {}", error.what());
    std::ignore = Files::Delete(beside);
    return false;
  }
}

bool LacksItsQuestions(Database& content, const std::string& name) {
  if (DataFolder::Path().empty() || !Assets::Has(Assets::Kind::Data, name)) return false;
  return !content.QueryFirst<int32_t>("SELECT 1 FROM " + std::string(Question::tableName) + " LIMIT 1");
}

std::shared_ptr<Database> OpenContent(const std::string& name) {
  return Attempt("Opening the content", std::shared_ptr<Database>(), [&] {
    try {
      auto database = OpenContentTables(WorkingFile(name));
      if (!LacksItsQuestions(*database, name)) return database;
      database.reset();
      InstallContent(name);
      return OpenContentTables(WorkingFile(name));
    } catch (const DatabaseError& error) {
      if (!error.fileIsDamaged) throw;
      Log::Warning("The content is installed again: {}", error.what());
      if (!InstallContent(name)) throw;
      return OpenContentTables(WorkingFile(name));
    }
  });
}

std::shared_ptr<Database> OpenUsers(const std::string& name, bool& wasDamaged) {
  return Attempt("Opening the children's database", std::shared_ptr<Database>(), [&] {
    try {
      return OpenUserTables(WorkingFile(name));
    } catch (const DatabaseError& error) {
      if (!error.fileIsDamaged) throw;
      Log::Warning("The children's database is damaged and made anew: {}", error.what());
      wasDamaged = true;
      return MendUsers(WorkingFile(name));
    }
  });
}

}  // namespace DatabaseFiles
