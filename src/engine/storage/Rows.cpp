#include "engine/storage/Rows.h"

#include <SQLiteCpp/SQLiteCpp.h>
#include <sqlite3.h>

#include <algorithm>

#include "engine/storage/FsyncFolder.h"

namespace {

// The cache needs a limit, because SQL that contains numbers is a different string each time.
constexpr size_t maxPreparedStatements = 100;
constexpr int busyTimeoutMs = 2000;

// A used-up quota or a size limit is reported like this, and not as a full disk.
bool IsFailedWrite(const SQLite::Exception& error) {
  const int code = error.getExtendedErrorCode();
  return code == SQLITE_IOERR_WRITE || code == SQLITE_IOERR_FSYNC || code == SQLITE_IOERR_TRUNCATE;
}

// Runs the work, and converts the library's exceptions to ours.
template <class Work>
auto RethrowAsDatabaseError(const std::string& what, Work work) {
  try {
    return work();
  } catch (const SQLite::Exception& error) {
    const int code = error.getErrorCode() & 0xff;  // extended codes have the basic code in their lowest byte
    const bool fileIsDamaged = code == SQLITE_CORRUPT || code == SQLITE_NOTADB;
    const bool isInUse = code == SQLITE_BUSY || code == SQLITE_LOCKED;
    // After a crash, SQLite first has to undo the unfinished change. It can't if the file belongs to another user.
    const bool cannotUndoChange = error.getExtendedErrorCode() == SQLITE_READONLY_ROLLBACK;
    const bool isTemporary = isInUse || cannotUndoChange || code == SQLITE_FULL || IsFailedWrite(error);
    throw DatabaseError(std::string(error.what()) + " (" + what + ")", fileIsDamaged, isTemporary);
  }
}

// Makes SQLite wait until the deletion of its journal has reached the disk. Otherwise, a power cut in the next few
// seconds could bring the journal back, and the next launch would undo the change. Where folders can't be synced, we
// can't use this, because SQLite would report every change as failed.
void SyncJournalDeletion(SQLite::Database& connection, const std::filesystem::path& file) {
  const bool canSyncFolder = file.has_parent_path() && Files::FsyncFolder(file.parent_path());
  if (canSyncFolder) connection.exec("PRAGMA synchronous = EXTRA");
}

}  // namespace

Statement::~Statement() {
  if (!prepared) return;
  prepared->tryReset();
  try {
    prepared->clearBindings();
  } catch (const SQLite::Exception&) {
    // Clearing the bindings of an existing statement can't fail.
  }
}

void Statement::Bind(int index, int64_t value) {
  RethrowAsDatabaseError(prepared->getQuery(), [&] { prepared->bind(index + 1, value); });
}

void Statement::Bind(int index, double value) {
  RethrowAsDatabaseError(prepared->getQuery(), [&] { prepared->bind(index + 1, value); });
}

void Statement::Bind(int index, std::string_view value) {
  RethrowAsDatabaseError(prepared->getQuery(), [&] { prepared->bind(index + 1, std::string(value)); });
}

bool Statement::Step() {
  return RethrowAsDatabaseError(prepared->getQuery(), [&] { return prepared->executeStep(); });
}

int Statement::Run() {
  return RethrowAsDatabaseError(prepared->getQuery(), [&] { return prepared->exec(); });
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
  RethrowAsDatabaseError(file.string(), [&] {
    const int flags = mode == Mode::ReadOnly ? SQLite::OPEN_READONLY : SQLite::OPEN_READWRITE | SQLite::OPEN_CREATE;
    connection = std::make_unique<SQLite::Database>(file.string(), flags, busyTimeoutMs);
    connection->execAndGet("SELECT COUNT(*) FROM sqlite_master");  // SQLite doesn't read the file until it's used
    if (mode == Mode::ReadWrite) SyncJournalDeletion(*connection, file);
  });
}

Database::~Database() = default;

std::vector<std::string> Database::Columns(const std::string& table) {
  std::vector<std::string> names;
  Statement columns = Prepare("PRAGMA table_info(" + QuotedName(table) + ")");
  while (columns.Step()) names.push_back(columns.Text(columns.Column("name")));
  return names;
}

void Database::AddMissingColumns(const std::string& table, const std::vector<NewColumn>& columns,
                                 const std::vector<std::string>& existingColumns) {
  for (const NewColumn& column : columns) {
    auto hasName = [&](const std::string& name) { return sqlite3_stricmp(name.c_str(), column.name.c_str()) == 0; };
    const bool exists = std::ranges::any_of(existingColumns, hasName);
    if (exists) continue;
    Execute("ALTER TABLE " + QuotedName(table) + " ADD COLUMN " + column.definition + column.defaultForExistingRows);
  }
}

void Database::CreateTable(const std::string& table, const std::vector<NewColumn>& columns,
                           const std::vector<std::string>& indexed) {
  Transaction together(*this);
  const std::vector<std::string> existingColumns = Columns(table);
  if (existingColumns.empty()) {
    std::string definitions;
    for (const NewColumn& column : columns) definitions += (definitions.empty() ? "" : ", ") + column.definition;
    Execute("CREATE TABLE " + QuotedName(table) + " (" + definitions + ")");
  } else {
    AddMissingColumns(table, columns, existingColumns);
  }

  for (const std::string& column : indexed) {
    Execute("CREATE INDEX IF NOT EXISTS " + QuotedName(table + "_" + column) + " ON " + QuotedName(table) + " (" +
            QuotedName(column) + ")");
  }
  together.Commit();
  prepared.clear();  // existing statements don't know about the new columns
}

Statement Database::Prepare(const std::string& sql) {
  const auto cached = prepared.find(sql);
  if (cached != prepared.end()) return Statement(*cached->second);

  // No statement is in use now, because each operation finishes its own before the next one begins.
  if (prepared.size() >= maxPreparedStatements) prepared.clear();
  auto statement = RethrowAsDatabaseError(sql, [&] { return std::make_unique<SQLite::Statement>(*connection, sql); });
  SQLite::Statement& result = *statement;
  prepared[sql] = std::move(statement);
  return Statement(result);
}

int64_t Database::LastInsertId() const { return connection->getLastInsertRowid(); }

// Savepoints can be nested, unlike plain transactions.
Transaction::Transaction(Database& database) : database(database) { database.Execute("SAVEPOINT together"); }

Transaction::~Transaction() {
  if (committed) return;
  try {
    database.Execute("ROLLBACK TO together");
    database.Execute("RELEASE together");
  } catch (const DatabaseError&) {
    // After some errors, such as a full disk, SQLite has already rolled back everything. But if another program was
    // reading the file, the transaction is still open. End it, because anything stored later would belong to it and be
    // lost.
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
