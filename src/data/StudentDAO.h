// Reads and writes the user database: the children and parents who have signed in on this device. Names, tokens and
// state documents are encrypted in the file; records given and taken here are plain.
//
// Operations answer at once. What goes wrong is logged and gives none, 0, false or an empty list.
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
  std::shared_ptr<Database> database;  // given by the DatabaseManager when it is open
  bool progressSavedOnDevice = true;   // whether the last save succeeded

  void Awake() override;

  // --- Children
  int32_t GetStudentsCount();
  std::optional<std::vector<Student>> GetAllStudents();  // none: it failed
  std::optional<Student> GetStudentFromId(int32_t userId);
  std::optional<Student> GetGuest();
  std::optional<Student> GetStudentFromUsername(const std::string& username);  // in any letter case
  bool DoesStudentExistWithUsername(const std::string& username);              // exactly this
  void DeleteStudentFromId(int32_t userId);
  // Null when there is none, or when it is damaged.
  Json GetCurrentStateFromDatabaseForStudentWithId(int32_t studentId);

  // --- Families
  std::vector<Student> GetAllStudentsInFamily(std::optional<int32_t> familyId);
  int32_t GetCountOfStudentsInFamily(std::optional<int32_t> familyId);
  bool IsStudentInFamily(int32_t userId, std::optional<int32_t> familyId);
  std::optional<Parent> GetParentFromId(int32_t userId);
  std::optional<Parent> GetParentFromFamilyId(int32_t familyId);
  void UpdateParent(const Parent& parent);

  // --- Saving (StudentSave.cpp)
  // Merges the record's document with the one on the device and tidies it. The result stands in student.json; it also
  // becomes the live document, unless another child is signed in. With `updateJsonProperties` the document takes the
  // record's names and token.
  void InsertOrUpdateStudent(Student& student, bool updateJsonProperties);
  // Saves each of the children, for a parent with the parent. The family's other children are deleted, unless the
  // list isn't the whole family. One child: InsertParentWithStudents(parent, {&student, 1}, false).
  void InsertParentWithStudents(const std::optional<Parent>& parent, std::span<Student> students,
                                bool wholeFamily = true);

  void InsertCountries(const std::vector<Country>& countries);
  void TruncateStudentsAndParents(bool removeCountries);

  // --- The app's previous generation (LegacyData.cpp)
  // The child's document from its file; null when there is none.
  Json GetCurrentStateFromOldAppDatabase(int32_t userId);

 private:
  std::shared_ptr<Database> coronaLocalData;
};
