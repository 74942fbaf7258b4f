// Prepares both databases at startup. Each new version of the app replaces the content, but keeps the data of the
// children on this device. One object, which survives scene changes, has this component and the two DAOs:
//
//   InstantiateLasting({"data/DatabaseManager"});   // ready when this returns
//   auto student = StudentDAO::Instance->GetStudentFromId(id);
#pragma once

#include <memory>

#include "data/QuestionDAO.h"
#include "data/StudentDAO.h"
#include "engine/objects/Component.h"
#include "engine/storage/Rows.h"

class DatabaseManager : public Component {
 public:
  static Ref<DatabaseManager> Instance;

  Ref<QuestionDAO> questionDAO;
  Ref<StudentDAO> studentDAO;
  std::shared_ptr<Database> questionsDatabase, studentsDatabase;  // null if it can't be opened
  // A problem that the first screen has to report.
  enum class StartupProblem { None, CannotStore, UserDatabaseWasDamaged } startupProblem = StartupProblem::None;

  void Awake() override;
  void InitializeDatabases();
  // Imports who signed in last, a child or a parent, from the previous generation of the app (LegacyData.cpp).
  void SetStoredSettingsFromLegacyLocalData();
};
