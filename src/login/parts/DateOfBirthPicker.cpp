#include "login/parts/DateOfBirthPicker.h"

#include "engine/values/Clock.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"

COMPONENT(DateOfBirthPicker)

static std::string MonthTerm(int month) { return "month" + Culture::Invariant().MonthName(month); }

static constexpr int minAge = 3, maxAge = 18;

int DateOfBirthPicker::MinimumYear() const { return YearOf(Clock::Local()) - maxAge; }
int DateOfBirthPicker::MaximumYear() const { return YearOf(Clock::Local()) - minAge; }

bool DateOfBirthPicker::IsSelectable(DateTime date) const {
  return YearOf(date) >= MinimumYear() && YearOf(date) <= MaximumYear();
}

std::string DateOfBirthPicker::FormatMonthAndYear(DateTime date) {
  return ILocalizationManager::CurrentCulture().FormatDateInLocaleOrder(date, "MMMM yyyy");
}

void DateOfBirthPicker::Awake() {
  for (int i = 0; i < MaxMonthItems; ++i) {
    const int month = i + 1;
    const Ref<Button>& item = monthItems.at(size_t(i));
    const std::string name = ILocalizationManager::GetTranslation(MonthTerm(month) + "Abbreviated");
    item->object->GetInSubtree<Text>(true)->SetText(name);
    item->onClick.Add(this, [this, month] { MonthItemOnClick(month); });
  }
  for (int i = 0; i < MaxYearItems; ++i) {
    yearItems.at(size_t(i))->onClick.Add(this, [this, i] { YearItemOnClick(firstYear + i); });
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

// Returns the first year on the page that has this one. The last page ends with the maximum year.
int DateOfBirthPicker::FirstYearOfPageWith(int year) const {
  const int pagesBack = (MaximumYear() - year) / MaxYearItems;
  const int lastYearOfPage = MaximumYear() - pagesBack * MaxYearItems;
  return lastYearOfPage - MaxYearItems + 1;
}

void DateOfBirthPicker::ShowPopup() {
  selectedYear.reset();
  selectedMonth.reset();
  if (currentDateOfBirth) {
    selectedYear = YearOf(*currentDateOfBirth);
    selectedMonth = MonthOf(*currentDateOfBirth);
  }

  firstYear = FirstYearOfPageWith(selectedYear.value_or(MaximumYear()));
  if (selectedYear) ShowMonths();
  else ShowYears();
  object->SetActive(true);
}

void DateOfBirthPicker::ClosePopup() {
  constexpr int middleOfMonth = 15;
  object->SetActive(false);
  if (!selectedYear || !selectedMonth) return;
  const bool isSameMonth = currentDateOfBirth && YearOf(*currentDateOfBirth) == selectedYear &&
                           MonthOf(*currentDateOfBirth) == selectedMonth;
  if (isSameMonth) return;  // keep the date, because it may include the exact day

  Initialise(MakeDateTime(*selectedYear, *selectedMonth, middleOfMonth));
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
    const int itemYear = firstYear + i;
    const Ref<Button>& item = yearItems[size_t(i)];
    item->object->GetInSubtree<Text>(true)->SetText(std::to_string(itemYear));
    item->SetPressable(itemYear >= MinimumYear());
  }
  prevYearsButton->object->SetActive(firstYear > MinimumYear());
  nextYearsButton->object->SetActive(firstYear + MaxYearItems <= MaximumYear());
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
