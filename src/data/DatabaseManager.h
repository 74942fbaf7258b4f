// Makes both databases ready at start-up: the product's content, renewed with every version of the app, and the
// children on this device, who survive updates. One lasting object carries it and the two access objects.
//
//   InstantiateLasting({"data/DatabaseManager"});
//   auto student = DatabaseManager::Instance->studentDAO->GetStudentFromId(id);
#pragma once

#include <filesystem>
#include <memory>

#include "data/QuestionDAO.h"
#include "data/StudentDAO.h"
#include "engine/objects/Component.h"
#include "engine/storage/Rows.h"
#include "engine/tasks/Task.h"

class DatabaseManager : public Component {
 public:
  static Ref<DatabaseManager> Instance;

  Ref<QuestionDAO> questionDAO;
  Ref<StudentDAO> studentDAO;
  std::shared_ptr<Database> questionsDatabase, studentsDatabase;

  // Where the databases are that the app ships, see `run`. Set it before the manager is made.
  static std::filesystem::path seedFolder;

  void Awake() override;
  Task<void> InitializeDatabases();
  // Takes over the kind of the last sign-in from the app's previous generation.
  void SetStoredSettingsFromLegacyLocalData();
};
