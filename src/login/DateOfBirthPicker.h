// Asks for the month and the year of a birth: first the year on a page of twelve, then the month. Its field shows the
// choice; the owner gives and takes the date itself.
//
//   picker->Initialise(ParseDateTime(student.date_of_birth));   // what is known already, or none
//   picker->ShowPopup();                                        // the layout file: click="dateOfBirthPicker.ShowPopup"
//   if (auto date = picker->GetSelectedDate()) …                // the 15th of the month
//
// The field's change event tells that a date was chosen.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/text/Text.h"
#include "engine/values/DateTime.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/TextField.h"

class DateOfBirthPicker : public Component {
 public:
  static constexpr int MaxMonthItems = 12, MaxYearItems = 12;

  struct TargetField {
    std::string currentDisplayDateOfBirth;
    std::optional<DateTime> currentDateOfBirth;
    Ref<TextField> inputField;
  };
  struct Item {
    int value = 0;  // a month from 1, or a year
    Ref<Button> button;
    Ref<Text> label;
    Ref<SceneObject> selectionBackground;
  };

  Ref<SceneObject> datePicker;  // active while open
  Ref<TextField> targetFieldInputField;
  Ref<SceneObject> months, years;                        // the two pages
  Ref<SceneObject> monthItemTemplate, yearItemTemplate;  // copies of login/PickerCell
  Ref<SceneObject> selectedDateContainer;
  Ref<Button> selectedMonthButton, selectedYearButton;  // lead back to their page
  Ref<Text> selectedMonthText, selectedYearText;
  Ref<Text> titleText;
  Ref<Button> nextYearsButton, prevYearsButton;
  TargetField targetField;
  bool initialised = false;
  int minimumYear = 0, maximumYear = 0;  // for ages from 3 to 18

  void Initialise(std::optional<DateTime> date = {});
  void ShowPopup();
  void ClosePopup();  // takes the date over when month and year were chosen
  std::optional<DateTime> GetSelectedDate() const { return targetField.currentDateOfBirth; }

  FIELDS(datePicker, targetFieldInputField, months, years, monthItemTemplate, yearItemTemplate, selectedDateContainer,
         selectedMonthButton, selectedYearButton, selectedMonthText, selectedYearText, titleText, nextYearsButton,
         prevYearsButton)
  ACTIONS(ShowPopup, ClosePopup)

 private:
  std::vector<Item> monthItems, yearItems;
  int firstYear = 0;  // of the page
  std::optional<int> month, year;

  void CreateItems(std::vector<Item>& items, const Ref<SceneObject>& itemTemplate, int count);
  void ShowYears();
  void ShowMonths();
  void TurnYears(int by);
  void ChooseYear(int value);
  void ChooseMonth(int value);
  void ShowChoice();
  static void Highlight(const Item& item, bool on);
};
