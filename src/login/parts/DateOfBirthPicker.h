// Chooses month and year of a birth date, first the year and then the month, and writes them into a text field:
//
//   picker->Initialise(student.date_of_birth);     // the field shows it
//   if (auto date = picker->GetSelectedDate()) …   // none: nothing was chosen
//
// Its object is what opens, hidden until then: a press on the field leads to ShowPopup (in the layout file). What was
// picked stands for the 15th of its month.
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
  Ref<Button> selectedMonthButton, selectedYearButton;  // lead back to their pages
  Ref<Text> titleText;
  Ref<Button> nextYearsButton, prevYearsButton;
  Event<> onChange;  // a date was picked

  // Takes the date as it is and shows it in the field. None: an empty field.
  void Initialise(std::optional<DateTime> date = {});
  void ShowPopup();
  void ClosePopup();  // the field takes the date when both parts were chosen
  std::optional<DateTime> GetSelectedDate() const { return currentDateOfBirth; }
  static std::string DisplayText(DateTime date);  // "March 2016", in the child's language

  int MinimumYear() const;
  int MaximumYear() const;
  bool Offers(DateTime date) const;  // false: no child of this app was born then

  void Awake() override;

  FIELDS(targetFieldInputField, months, years, monthItems, yearItems, selectedMonthButton, selectedYearButton,
         titleText, nextYearsButton, prevYearsButton, onChange)
  ACTIONS(ShowPopup, ClosePopup)

 private:
  std::optional<DateTime> currentDateOfBirth;
  std::optional<int> selectedYear, selectedMonth;
  int firstYear = 0;  // of the page

  void ShowYears();
  void ShowMonths();
  void ShowYearsFrom(int year);
  void ShowSelection();
  void YearItemOnClick(int year);
  void MonthItemOnClick(int month);
};
