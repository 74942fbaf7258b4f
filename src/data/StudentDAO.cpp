#include "data/StudentDAO.h"

#include "data/Attempt.h"
#include "data/EncryptionManager.h"
#include "engine/storage/StoredSettings.h"
#include "engine/values/Chars.h"
#include "engine/values/culture/Culture.h"

COMPONENT(StudentDAO)

Ref<StudentDAO> StudentDAO::Instance;

namespace {

// A damaged document mustn't prevent the child from signing in.
Student ReadableStudent(Student stored) {
  try {
    return EncryptionManager::DecryptStudent(stored);
  } catch (const JsonError& error) {
    Log::Error("The stored document of child {} is damaged: {}", stored.id, error.what());
    stored.json.clear();
    return EncryptionManager::DecryptStudent(stored);
  }
}

std::vector<Student> ReadableStudents(const std::vector<Student>& rows) {
  std::vector<Student> students;
  for (const Student& row : rows) students.push_back(ReadableStudent(row));
  return students;
}

std::optional<Parent> ReadableParent(const std::optional<Parent>& row) {
  return row ? std::optional(EncryptionManager::DecryptParent(*row)) : std::nullopt;
}

// Returns only IDs, decrypted usernames and the times of the last save, in table order. Skips rows that were encrypted
// with another key.
std::vector<Student> StudentsWithUserNames(Database& database) {
  auto rows = database.Query<Student>("SELECT id, username, updated_at FROM Student ORDER BY rowid");
  for (Student& row : rows) row.username = EncryptionManager::Decrypt<std::string>(row.username);
  std::erase_if(rows, [](const Student& row) { return row.username.empty(); });
  return rows;
}

}  // namespace

void StudentDAO::Awake() {
  if (Instance) return Destroy(*object);
  Instance = this;
}

// --- Children

int32_t StudentDAO::GetStudentsCount() {
  return Attempt("GetStudentsCount", 0,
                 [&] { return Open(database).QueryFirst<int32_t>("SELECT COUNT(*) FROM Student").value(); });
}

std::optional<std::vector<Student>> StudentDAO::GetAllStudents() {
  return Attempt("GetAllStudents", std::optional<std::vector<Student>>(),
                 [&] { return std::optional(ReadableStudents(Open(database).Rows<Student>("ORDER BY rowid"))); });
}

std::optional<Student> StudentDAO::GetStudentFromId(int32_t userId) {
  return Attempt("GetStudentFromId", std::optional<Student>(), [&] {
    auto row = Open(database).Find<Student>(userId);
    return row ? std::optional(ReadableStudent(*row)) : std::nullopt;
  });
}

std::optional<Student> StudentDAO::GetGuest() {
  constexpr int32_t guestId = 0;
  std::optional<Student> guest = GetStudentFromId(guestId);
  // This must be a guest, because nobody else has this ID. If the row was encrypted with another key, their work can
  // still be read, but the personal data must be filled in again.
  if (guest && !guest->IsGuest()) {
    guest->username = "Guest";
    guest->api_token = " ";
    guest->date_of_birth = StoredSettings::GetText("ChildDateOfBirth");
  }
  return guest;
}

std::optional<Student> StudentDAO::GetStudentFromUsername(const std::string& username) {
  return Attempt("GetStudentFromUsername", std::optional<Student>(), [&]() -> std::optional<Student> {
    std::string wanted = Culture::Invariant().Lower(Chars::Trim(username));  // as the backend does
    // If a pupil was deleted and created again, two rows have the same name. Use the newer one, because nobody would
    // see work saved in the older one.
    std::optional<Student> latest;
    for (const Student& row : StudentsWithUserNames(Open(database))) {
      if (Culture::Invariant().Lower(row.username) != wanted) continue;
      if (!latest || row.updated_at > latest->updated_at) latest = row;
    }
    return latest ? GetStudentFromId(latest->id) : std::nullopt;
  });
}

bool StudentDAO::DoesStudentExistWithUsername(const std::string& username) {
  if (username.empty()) return false;
  return Attempt("DoesStudentExistWithUsername", false, [&] {
    return Open(database)
        .QueryFirst<int32_t>("SELECT 1 FROM Student WHERE username = ?", EncryptionManager::Encrypt(username))
        .has_value();
  });
}

void StudentDAO::DeleteStudentFromId(int32_t userId) {
  Attempt("DeleteStudentFromId", false, [&] { return Open(database).Delete<Student>(userId); });
}

Json StudentDAO::GetCurrentStateFromDatabaseForStudentWithId(int32_t studentId) {
  return Attempt("GetCurrentStateFromDatabaseForStudentWithId", Json(), [&] {
    auto row = Open(database).QueryFirst<Student>("SELECT json FROM Student WHERE id = ?", studentId);
    return row ? EncryptionManager::DecryptCurrentStateToDocument(row->json) : Json();
  });
}

// --- Families

std::vector<Student> StudentDAO::GetAllStudentsInFamily(std::optional<int32_t> familyId) {
  if (!familyId) return {};
  return Attempt("GetAllStudentsInFamily", std::vector<Student>(), [&] {
    return ReadableStudents(Open(database).Rows<Student>("WHERE family_id = ? ORDER BY rowid", *familyId));
  });
}

int32_t StudentDAO::GetCountOfStudentsInFamily(std::optional<int32_t> familyId) {
  if (!familyId) return 0;
  return Attempt("GetCountOfStudentsInFamily", 0, [&] {
    return Open(database).QueryFirst<int32_t>("SELECT COUNT(*) FROM Student WHERE family_id = ?", *familyId).value();
  });
}

bool StudentDAO::IsStudentInFamily(int32_t userId, std::optional<int32_t> familyId) {
  if (!familyId) return false;
  return Attempt("IsStudentInFamily", false, [&] {
    return Open(database)
        .QueryFirst<int32_t>("SELECT 1 FROM Student WHERE id = ? AND family_id = ?", userId, *familyId)
        .has_value();
  });
}

std::optional<Parent> StudentDAO::GetParentFromId(int32_t userId) {
  return Attempt("GetParentFromId", std::optional<Parent>(),
                 [&] { return ReadableParent(Open(database).Find<Parent>(userId)); });
}

std::optional<Parent> StudentDAO::GetParentFromFamilyId(int32_t familyId) {
  return Attempt("GetParentFromFamilyId", std::optional<Parent>(), [&] {
    return ReadableParent(Open(database).FirstRow<Parent>("WHERE family_id = ? ORDER BY rowid", familyId));
  });
}

void StudentDAO::UpdateParent(const Parent& parent) {
  AttemptToSave("UpdateParent", [&] { return Open(database).Update(EncryptionManager::EncryptParent(parent)); });
}

void StudentDAO::InsertCountries(const std::vector<Country>& countries) {
  Attempt("InsertCountries", false, [&] {
    for (const Country& country : countries) Open(database).InsertOrReplace(country);
    return true;
  });
}

void StudentDAO::TruncateStudentsAndParents(bool removeCountries) {
  if (!database) return;
  Attempt("TruncateStudentsAndParents", false, [&] {
    Transaction transaction(*database);
    database->DeleteAll<Student>();
    database->DeleteAll<Parent>();
    if (removeCountries) database->DeleteAll<Country>();
    transaction.Commit();
    return true;
  });
}
