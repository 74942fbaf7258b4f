#include "login/parts/DateOfBirthPicker.h"

#include "engine/values/Clock.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"

COMPONENT(DateOfBirthPicker)

static std::string MonthTerm(int month) { return "month" + Culture::Invariant().MonthName(month); }

int DateOfBirthPicker::MinimumYear() const { return YearOf(Clock::Local()) - 18; }
int DateOfBirthPicker::MaximumYear() const { return YearOf(Clock::Local()) - 3; }

bool DateOfBirthPicker::IsSelectable(DateTime date) const {
  return YearOf(date) >= MinimumYear() && YearOf(date) <= MaximumYear();
}

std::string DateOfBirthPicker::FormatMonthAndYear(DateTime date) {
  return ILocalizationManager::CurrentCulture().FormatDateInLocaleOrder(date, "MMMM yyyy");
}

void DateOfBirthPicker::Awake() {
  for (int i = 0; i < MaxMonthItems; ++i) {
    monthItems.at(size_t(i))->object->GetInSubtree<Text>(true)->SetText(
        ILocalizationManager::GetTranslation(MonthTerm(i + 1) + "Abbreviated"));
    monthItems[size_t(i)]->onClick.Add(this, [=, this] { MonthItemOnClick(i + 1); });
  }
  for (int i = 0; i < MaxYearItems; ++i) {
    yearItems.at(size_t(i))->onClick.Add(this, [=, this] { YearItemOnClick(firstYear + i); });
  }
  nextYearsButton->onClick.Add(this, [this] { ShowYearsFrom(firstYear + MaxYearItems); });
  prevYearsButton->onClick.Add(this, [this] { ShowYearsFrom(firstYear - MaxYearItems); });
  selectedMonthButton->onClick.Add(this, [this] { ShowMonths(); });
  selectedYearButton->onClick.Add(this, [this] { ShowYears(); });
}

void DateOfBirthPicker::Initialise(std::optional<DateTime> date) {
  currentDateOfBirth = date;
  targetFieldInputField->SetText(date ? FormatMonthAndYear(*date) : "");
}

void DateOfBirthPicker::ShowPopup() {
  selectedYear = selectedMonth = std::nullopt;
  if (currentDateOfBirth) {
    selectedYear = YearOf(*currentDateOfBirth);
    selectedMonth = MonthOf(*currentDateOfBirth);
  }
  const int pagesBack = (MaximumYear() - selectedYear.value_or(MaximumYear())) / MaxYearItems;
  firstYear = MaximumYear() - (pagesBack + 1) * MaxYearItems + 1;
  selectedYear ? ShowMonths() : ShowYears();
  object->SetActive(true);
}

void DateOfBirthPicker::ClosePopup() {
  object->SetActive(false);
  if (!selectedYear || !selectedMonth) return;
  const std::optional<DateTime>& held = currentDateOfBirth;
  // If the month hasn't changed, keep the date, because it may include the exact day.
  if (held && YearOf(*held) == selectedYear && MonthOf(*held) == selectedMonth) return;
  Initialise(MakeDateTime(*selectedYear, *selectedMonth, 15));
  onChange.Call();
}

// --- The two pages

void DateOfBirthPicker::ShowYears() {
  titleText->SetText(Terms::labelSelectAYear());
  months->SetActive(false);
  years->SetActive(true);
  ShowYearsFrom(firstYear);
}

void DateOfBirthPicker::ShowMonths() {
  titleText->SetText(Terms::labelSelectAMonth());
  years->SetActive(false);
  prevYearsButton->object->SetActive(false);
  nextYearsButton->object->SetActive(false);
  months->SetActive(true);
  ShowSelection();
}

void DateOfBirthPicker::ShowYearsFrom(int year) {
  firstYear = year;
  for (int i = 0; i < MaxYearItems; ++i) {
    yearItems[size_t(i)]->object->GetInSubtree<Text>(true)->SetText(std::to_string(year + i));
    yearItems[size_t(i)]->SetPressable(year + i >= MinimumYear());
  }
  prevYearsButton->object->SetActive(year > MinimumYear());
  nextYearsButton->object->SetActive(year + MaxYearItems <= MaximumYear());
  ShowSelection();
}

// Marks the chosen year and month, and shows them on the buttons at the top.
void DateOfBirthPicker::ShowSelection() {
  auto mark = [](const Ref<Button>& item, bool isChosen) { item->object->Find("mark")->SetActive(isChosen); };
  for (int i = 0; i < MaxYearItems; ++i) mark(yearItems[size_t(i)], selectedYear == firstYear + i);
  for (int i = 0; i < MaxMonthItems; ++i) mark(monthItems[size_t(i)], selectedMonth == i + 1);
  selectedYearButton->object->SetActive(selectedYear.has_value());
  selectedMonthButton->object->SetActive(selectedMonth.has_value());
  if (selectedYear) selectedYearButton->object->GetInSubtree<Text>(true)->SetText(std::to_string(*selectedYear));
  if (selectedMonth) {
    const std::string month = ILocalizationManager::GetTranslation(MonthTerm(*selectedMonth));
    selectedMonthButton->object->GetInSubtree<Text>(true)->SetText(month);
  }
}

void DateOfBirthPicker::YearItemOnClick(int year) {
  selectedYear = year;
  ShowMonths();
}

void DateOfBirthPicker::MonthItemOnClick(int month) {
  selectedMonth = month;
  ClosePopup();
}
