// Makes both databases ready at start-up: the product's content, renewed with every version of the app, and the
// children on this device, who survive updates. One lasting object carries it and the two access objects:
//
//   InstantiateLasting({"data/DatabaseManager"});   // ready when this returns
//   auto student = StudentDAO::Instance->GetStudentFromId(id);
#pragma once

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
  std::shared_ptr<Database> questionsDatabase, studentsDatabase;  // none when one can't be opened
  // What the first screen has to tell.
  enum class Trouble { None, CannotStore, ChildrenWereDamaged } trouble = Trouble::None;

  void Awake() override;
  Task<void> InitializeDatabases();
  // Takes over the kind of the last sign-in from the app's previous generation (LegacyData.cpp).
  void SetStoredSettingsFromLegacyLocalData();
};
