// Lets the user pick the year and then the month of a date of birth, and shows them in a text field:
//
//   picker->Initialise(student.date_of_birth);     // also shows the date in the field
//   if (auto date = picker->GetSelectedDate()) …   // null if nothing was chosen
//
// This object is the dialog, which is hidden until the field is tapped (the layout file calls ShowPopup). A picked date
// is always the 15th of the month.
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

  Ref<TextField> targetFieldInputField;
  Ref<SceneObject> months, years;
  std::vector<Ref<Button>> monthItems, yearItems;
  Ref<Button> selectedMonthButton, selectedYearButton;  // go back to the month or year page
  Ref<Text> titleText;
  Ref<Button> nextYearsButton, prevYearsButton;
  Event<> onChange;

  // Sets the date, including its day, and shows it in the field. Without a date, clears the field.
  void Initialise(std::optional<DateTime> date = {});
  void ShowPopup();
  void ClosePopup();  // changes the date if both a year and a month were chosen
  std::optional<DateTime> GetSelectedDate() const { return currentDateOfBirth; }
  static std::string FormatMonthAndYear(DateTime date);  // returns "March 2016", in the child's language

  int MinimumYear() const;
  int MaximumYear() const;
  bool IsSelectable(DateTime date) const;  // false if a child born then would be too old or too young for this app

  void Awake() override;

  FIELDS(targetFieldInputField, months, years, monthItems, yearItems, selectedMonthButton, selectedYearButton,
         titleText, nextYearsButton, prevYearsButton, onChange)
  ACTIONS(ShowPopup, ClosePopup)

 private:
  std::optional<DateTime> currentDateOfBirth;
  std::optional<int> selectedYear, selectedMonth;
  int firstYear = 0;  // the first one on the current page

  int FirstYearOfPageWith(int year) const;
  void ShowYears();
  void ShowMonths();
  void ShowYearsFrom(int year);
  void ShowSelection();
  void YearItemOnClick(int year);
  void MonthItemOnClick(int month);
};
