// Lets the child choose one of the assignments that are due. The newest is at the top.
#pragma once

#include "data/records/AddedExtra.h"
#include "engine/objects/Layouts.h"
#include "engine/tasks/Task.h"
#include "engine/values/DateTime.h"
#include "ui/dialogs/ChoiceModal.h"

class LZAssignmentCell : public Component {
 public:
  Ref<Text> AddedByLabel, conceptTitle;
  std::string dateToShow;  // local time
  AddedExtra assignment;
  Concept concept_;

  void Show(const Concept& shownConcept, const AddedExtra& shownAssignment);
  Task<void> LoadQuestions();  // and then opens the lesson or the exercise

  // Returns a day in the child's language: "Tuesday" if it's within the last six days, or else "21st March".
  static std::string DayFromDate(const std::string& date);
  static std::string FormattedDateFromDate(DateTime date);

  FIELDS(AddedByLabel, conceptTitle)
  ACTIONS(LoadQuestions)
};

class LZAssignmentSelector : public ChoiceModal {
 public:
  Template assignmentsCell;
  Ref<SceneObject> assignmentsGrid;

  Task<void> Show();  // loads the list again

  FIELDS(assignmentsCell, assignmentsGrid)

 private:
  int fillings = 0;

  void AddCells(const std::vector<AddedExtra>& assignments, const std::vector<Concept>& concepts);
};
