#include "engine/storage/Rows.h"

#include <SQLiteCpp/SQLiteCpp.h>
#include <sqlite3.h>

#include <algorithm>

#include "engine/storage/SyncFolder.h"

namespace {

// Own SQL with numbers written into it is a new text each time, so what is kept has a limit.
constexpr size_t mostPreparedStatements = 100;
constexpr int busyMilliseconds = 2000;

// Runs the work and turns the library's exceptions into ours.
template <class Work>
auto WithDatabaseErrors(const std::string& what, Work work) {
  try {
    return work();
  } catch (const SQLite::Exception& error) {
    int code = error.getErrorCode() & 0xff;
    throw DatabaseError(std::string(error.what()) + " (" + what + ")", code == SQLITE_CORRUPT || code == SQLITE_NOTADB);
  }
}

}  // namespace

Statement::~Statement() {
  if (!prepared) return;
  prepared->tryReset();
  try {
    prepared->clearBindings();
  } catch (const SQLite::Exception&) {
    // Cannot happen with a statement that exists.
  }
}

void Statement::Bind(int place, int64_t value) {
  WithDatabaseErrors(prepared->getQuery(), [&] { prepared->bind(place + 1, value); });
}

void Statement::Bind(int place, double value) {
  WithDatabaseErrors(prepared->getQuery(), [&] { prepared->bind(place + 1, value); });
}

void Statement::Bind(int place, std::string_view value) {
  WithDatabaseErrors(prepared->getQuery(), [&] { prepared->bind(place + 1, std::string(value)); });
}

bool Statement::Step() {
  return WithDatabaseErrors(prepared->getQuery(), [&] { return prepared->executeStep(); });
}

int Statement::Run() {
  return WithDatabaseErrors(prepared->getQuery(), [&] { return prepared->exec(); });
}

int Statement::Column(const char* name) const {
  for (int column = 0; column < prepared->getColumnCount(); column++) {
    if (sqlite3_stricmp(prepared->getColumnName(column), name) == 0) return column;
  }
  return -1;
}

bool Statement::IsNull(int column) const { return prepared->getColumn(column).isNull(); }
int64_t Statement::Whole(int column) const { return prepared->getColumn(column).getInt64(); }
double Statement::Number(int column) const { return prepared->getColumn(column).getDouble(); }
std::string Statement::Text(int column) const { return prepared->getColumn(column).getString(); }

Database::Database(const std::filesystem::path& file, Mode mode) {
  WithDatabaseErrors(file.string(), [&] {
    int flags = mode == Mode::ReadOnly ? SQLite::OPEN_READONLY : SQLite::OPEN_READWRITE | SQLite::OPEN_CREATE;
    connection = std::make_unique<SQLite::Database>(file.string(), flags, busyMilliseconds);
    connection->execAndGet("SELECT COUNT(*) FROM sqlite_master");  // the file is only looked at when it is used
    // With this, a change is done once the deletion of its journal is on the disk, too. Else a power cut in the next
    // seconds brings the journal back, and the next start undoes the change. Where folders can't be synced, SQLite
    // would take every change for a failed one.
    if (mode == Mode::ReadWrite && file.has_parent_path() && Files::SyncFolder(file.parent_path()))
      connection->exec("PRAGMA synchronous = EXTRA");
  });
}

Database::~Database() = default;

std::vector<std::string> Database::Columns(const std::string& table) {
  std::vector<std::string> names;
  Statement columns = Prepare("PRAGMA table_info(" + QuotedName(table) + ")");
  while (columns.Step()) names.push_back(columns.Text(columns.Column("name")));
  return names;
}

void Database::CreateTable(const std::string& table, const std::vector<NewColumn>& columns,
                           const std::vector<std::string>& indexed) {
  Transaction together(*this);
  std::vector<std::string> present = Columns(table);
  if (present.empty()) {
    std::string definitions;
    for (const NewColumn& column : columns) definitions += (definitions.empty() ? "" : ", ") + column.definition;
    Execute("CREATE TABLE " + QuotedName(table) + " (" + definitions + ")");
  } else {
    for (const NewColumn& column : columns) {
      auto hasName = [&](const std::string& name) { return sqlite3_stricmp(name.c_str(), column.name.c_str()) == 0; };
      if (std::ranges::any_of(present, hasName)) continue;
      // Rows that are there already need a value where NULL is refused.
      bool refusesNull = column.definition.ends_with(" not null");
      const char* filling = !refusesNull ? "" : column.definition.contains(" varchar") ? " default ''" : " default 0";
      Execute("ALTER TABLE " + QuotedName(table) + " ADD COLUMN " + column.definition + filling);
    }
  }
  for (const std::string& column : indexed) {
    Execute("CREATE INDEX IF NOT EXISTS " + QuotedName(table + "_" + column) + " ON " + QuotedName(table) + " (" +
            QuotedName(column) + ")");
  }
  together.Commit();
  prepared.clear();  // they would not see the new columns
}

Statement Database::Prepare(const std::string& sql) {
  auto known = prepared.find(sql);
  if (known != prepared.end()) return Statement(*known->second);

  if (prepared.size() >= mostPreparedStatements) prepared.clear();
  auto statement = WithDatabaseErrors(sql, [&] { return std::make_unique<SQLite::Statement>(*connection, sql); });
  return Statement(*(prepared[sql] = std::move(statement)));
}

int64_t Database::LastNumber() const { return connection->getLastInsertRowid(); }

// Savepoints, unlike plain transactions, may stand inside one another.
Transaction::Transaction(Database& database) : database(database) { database.Execute("SAVEPOINT together"); }

Transaction::~Transaction() {
  if (committed) return;
  try {
    database.Execute("ROLLBACK TO together");
    database.Execute("RELEASE together");
  } catch (const DatabaseError&) {
    // After some failures, such as a full disk, the database has undone everything by itself. While another program
    // reads the file, the transaction stays open: all that is stored later would belong to it, and be lost.
    try {
      database.Execute("ROLLBACK");
    } catch (const DatabaseError&) {
    }
  }
}

void Transaction::Commit() {
  database.Execute("RELEASE together");
  committed = true;
}
