// Lets a child or a grown-up choose and add an assignment, from a searchable list of concepts near the child's level.
// The list only has cells around the current scroll position.
#pragma once

#include <string>
#include <vector>

#include "data/records/Concept.h"
#include "engine/objects/Layouts.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/View.h"
#include "engine/widgets/TextField.h"
#include "learningzone/assignments/LZAddAssignmentCell.h"
#include "ui/dialogs/OkPopup.h"

class LearningZone;

class LZAddAssignment : public Component {
 public:
  static constexpr int maxConceptsToShow = 40, numConceptsToAdd = 10;

  Template addAssignmentCell, addAssignmentEmptyCell;
  Ref<ScrollView> conceptsScrollRect;
  Ref<SceneObject> addAssignmentGrid, clearIcon, searchIcon;
  Ref<TextField> SearchInputText;
  Ref<OkPopup> okPopup;

  int assignedBy = 1;  // Constants::UserTypes
  bool userEnteredPassword = false;
  bool assignmentAdded = false;  // an assignment has been added for later since the list was opened
  bool isAdding = false;         // waiting for the backend's reply
  std::vector<Concept> concepts, FilteredConcepts;
  int firstConceptShown = 0, lastConceptShown = -1;
  Ref<LZAddAssignmentCell> currentExpandedCell;

  void Show() { object->Get<View>()->Show(); }
  Task<void> CloseButtonOnClick();
  Ref<LearningZone> Zone() const;

  Task<void> GetConcepts();
  Task<void> UpdateSearch(std::string input);
  void ClearSearch();
  void CheckScrollRectPosition(Vec2 normalizedScrollPosition);

  void SetActiveCell(const Ref<LZAddAssignmentCell>& activeCell);
  void DisplayAssignExtraSuccess();
  void DisplayNoMoreThan3();

  void Start() override;

  FIELDS(addAssignmentCell, addAssignmentEmptyCell, conceptsScrollRect, addAssignmentGrid, clearIcon, searchIcon,
         SearchInputText, okPopup)
  ACTIONS(CloseButtonOnClick, ClearSearch)

 private:
  std::string lastInput;

  void OnSearchSelected();
  void OnSearchEnded(const std::string& input);
  void AddConceptsToScrollView(bool addToTop);
  void RemoveConceptsFromScrollView(bool fromTop);  // if there are too many cells
  void CreateCellFromConcept(const Concept& concept_, bool addToTop);
  void CreateCellFromNoResults();
  float ListHeight();
};
