// One concept in the list of LZAddAssignment. When it's open, the concept can be added for now or for later, but only
// one a day, and the same concept only three times in 28 days.
#pragma once

#include <optional>
#include <string>

#include "engine/tasks/Task.h"
#include "engine/text/Text.h"

class LZAddAssignment;

class LZAddAssignmentCell : public Component {
 public:
  Ref<Text> conceptTitle, conceptDescription;
  Ref<SceneObject> dropDownArrow, details;
  float closedHeight = 0;
  bool isExpanded = false;
  int conceptID = 0;
  std::optional<int> assignmentId;  // set once the backend has created it

  void Fill(const Ref<LZAddAssignment>& view, int conceptId, const std::string& title, const std::string& description);
  void ToggleCell() { isExpanded ? CollapseCell() : ExpandCell(); }
  void ExpandCell();
  void CollapseCell();
  Task<void> CompleteLater();
  Task<void> CompleteNow();

  FIELDS(conceptTitle, conceptDescription, dropDownArrow, details, closedHeight)
  ACTIONS(ToggleCell, CompleteLater, CompleteNow)

 private:
  Ref<LZAddAssignment> lzAddAssignment;

  void ShortenTitle(const std::string& title);
  void SetExpanded(bool open);
  void ScrollButtonsIntoView();
  Task<bool> Add(std::string event);
  bool MonthlyLimitReached() const;
  Task<bool> AssignAssignment();
  Task<bool> WasAddedDespiteLostReply();
  Task<void> LoadQuestions();  // and then opens the lesson
};
