// Reads and writes the user database: the children who use this device, with their siblings and parents. Tokens and
// personal data are encrypted in the file, but not in the records that these functions take and return.
//
// All functions are synchronous. Errors are logged, and return nullopt, 0, false or an empty list.
#pragma once

#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "data/records/Country.h"
#include "data/records/Parent.h"
#include "data/records/Student.h"
#include "engine/objects/Component.h"
#include "engine/storage/Rows.h"
#include "engine/values/Json.h"

class StudentDAO : public Component {
 public:
  static Ref<StudentDAO> Instance;
  std::shared_ptr<Database> database;  // set by DatabaseManager once it is open
  bool progressSavedOnDevice = true;   // false if the last save failed

  void Awake() override;

  // --- Children
  int32_t GetStudentsCount();
  std::optional<std::vector<Student>> GetAllStudents();  // nullopt on errors
  std::optional<Student> GetStudentFromId(int32_t userId);
  std::optional<Student> GetGuest();
  std::optional<Student> GetStudentFromUsername(const std::string& username);  // ignores case
  bool DoesStudentExistWithUsername(const std::string& username);              // exact match
  void DeleteStudentFromId(int32_t userId);
  // Returns null if there is no document, or if it is damaged.
  Json GetCurrentStateFromDatabaseForStudentWithId(int32_t studentId);

  // --- Families
  std::vector<Student> GetAllStudentsInFamily(std::optional<int32_t> familyId);
  int32_t GetCountOfStudentsInFamily(std::optional<int32_t> familyId);
  bool IsStudentInFamily(int32_t userId, std::optional<int32_t> familyId);
  std::optional<Parent> GetParentFromId(int32_t userId);
  std::optional<Parent> GetParentFromFamilyId(int32_t familyId);
  void UpdateParent(const Parent& parent);

  // --- Saving (StudentSave.cpp)
  // Merges the record's document with the one on the device, and tidies it up. The result is returned in student.json.
  // It also becomes the live document, unless another child is signed in. With `updateJsonProperties`, the document
  // gets the names and the token from the record.
  void InsertOrUpdateStudent(Student& student, bool updateJsonProperties);
  // Saves the children and, if given, their parent. With a parent, the family's other children are deleted, unless
  // `wholeFamily` is false. To save one child, call InsertParentWithStudents(parent, {&student, 1}, false).
  void InsertParentWithStudents(const std::optional<Parent>& parent, std::span<Student> students,
                                bool wholeFamily = true);

  void InsertCountries(const std::vector<Country>& countries);
  void TruncateStudentsAndParents(bool removeCountries);

  // --- The app's previous generation (LegacyData.cpp)
  // Returns the child's document from the old app's file, or null if there is none.
  Json GetCurrentStateFromOldAppDatabase(int32_t userId);

 private:
  std::shared_ptr<Database> coronaLocalData;
};
