// The dialog that searches for the child's school by part of its name.
#pragma once

#include <string>

#include "engine/tasks/Task.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/TextField.h"

class SchoolSearch : public Component {
 public:
  struct SchoolInfo {
    int locationID = -1;  // stays -1 if no school was chosen
    std::string postcode = {}, cityName = {}, schoolName = {};
  };

  Ref<TextField> searchBox, targetField;
  Ref<SceneObject> schoolSearchPopup, scrollView, scrollViewContent, resultTemplate, searchIcon, clearIcon;
  Ref<SceneObject> hint;  // shown instead of the list
  SchoolInfo currentSchool;
  Event<> onPick;

  void InitTargetField();
  void ShowPopup();
  Task<void> GetResults();
  void GenerateResultItem(const std::string& name, const std::string& postcode, const std::string& city,
                          int locationID);
  void ResultOnClick(const std::string& name, const std::string& postcode, const std::string& city, int locationID);
  void Clear();

  void Awake() override;

  FIELDS(searchBox, targetField, schoolSearchPopup, scrollView, scrollViewContent, resultTemplate, searchIcon,
         clearIcon, hint)
  ACTIONS(ShowPopup, Clear)

 private:
  void SetListVisible(bool shown);
  void RemoveRows();
  void ShowNothingFound();
};
