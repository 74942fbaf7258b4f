#include "login/DateOfBirthPicker.h"

#include "core/BrandColor.h"
#include "core/Util.h"
#include "engine/values/Culture.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"

COMPONENT(DateOfBirthPicker)

static constexpr int youngestAge = 3, oldestAge = 18, dayOfBirth = 15;

static std::string MonthTerm(int month) {
  return "month" + Culture::Neutral().FormatDate(MakeDateTime(2000, month, 1), "MMMM");
}

static std::string DisplayDate(DateTime date) {
  return ILocalizationManager::GetTranslation(MonthTerm(MonthOf(date))) + " " + std::to_string(YearOf(date));
}

void DateOfBirthPicker::Initialise(std::optional<DateTime> date) {
  // "No date" of stored data is none.
  if (date && YearOf(*date) <= YearOf(earliestDateTime)) date.reset();
  const int thisYear = YearOf(Util::TimeNow());
  minimumYear = thisYear - oldestAge;
  maximumYear = thisYear - youngestAge;
  targetField = {date ? DisplayDate(*date) : "", date, targetFieldInputField};
  targetFieldInputField->SetText(targetField.currentDisplayDateOfBirth);
  if (initialised) return;

  initialised = true;
  nextYearsButton->onClick.Add(this, [this] { TurnYears(MaxYearItems); });
  prevYearsButton->onClick.Add(this, [this] { TurnYears(-MaxYearItems); });
  selectedMonthButton->onClick.Add(this, [this] { ShowMonths(); });
  selectedYearButton->onClick.Add(this, [this] { ShowYears(); });
  CreateItems(monthItems, monthItemTemplate, MaxMonthItems);
  CreateItems(yearItems, yearItemTemplate, MaxYearItems);
  for (int i = 0; i < MaxMonthItems; ++i) {
    Item& item = monthItems[i];
    item.value = i + 1;
    item.label->SetText(ILocalizationManager::GetTranslation(MonthTerm(item.value) + "Abbreviated"));
    item.button->onClick.Add(this, [this, i] { ChooseMonth(monthItems[i].value); });
    yearItems[i].button->onClick.Add(this, [this, i] { ChooseYear(yearItems[i].value); });
  }
}

void DateOfBirthPicker::CreateItems(std::vector<Item>& items, const Ref<SceneObject>& itemTemplate, int count) {
  for (int i = 0; i < count; ++i) {
    const Ref<SceneObject> copy = Duplicate(*itemTemplate);
    copy->name = itemTemplate->Parent()->name + std::to_string(i + 1);  // "month1"
    items.push_back({0, copy->GetBelow<Button>(true), copy->GetBelow<Text>(true), copy->Find("face/selectionBackground")});
  }
  itemTemplate->SetActive(false);
}

// --- Opening and closing

void DateOfBirthPicker::ShowPopup() {
  if (!initialised) Initialise();
  month.reset();
  year.reset();
  if (const auto date = GetSelectedDate()) {
    month = MonthOf(*date);
    year = YearOf(*date);
  }
  // Pages end with the last year that can be chosen.
  firstYear = maximumYear - (maximumYear - year.value_or(maximumYear)) / MaxYearItems * MaxYearItems - MaxYearItems + 1;
  ShowChoice();
  if (year) ShowMonths();
  else ShowYears();
  datePicker->SetActive(true);
}

void DateOfBirthPicker::ClosePopup() {
  datePicker->SetActive(false);
  if (!month || !year) return;
  const DateTime date = MakeDateTime(*year, *month, dayOfBirth);
  if (const auto before = GetSelectedDate(); before && YearOf(*before) == *year && MonthOf(*before) == *month) return;
  targetField.currentDateOfBirth = date;
  targetField.currentDisplayDateOfBirth = DisplayDate(date);
  targetFieldInputField->SetText(targetField.currentDisplayDateOfBirth);
  targetFieldInputField->onChange.Call(targetField.currentDisplayDateOfBirth);
}

// --- The pages

void DateOfBirthPicker::ShowYears() {
  months->SetActive(false);
  years->SetActive(true);
  titleText->SetText(Terms::labelSelectAYear());
}

void DateOfBirthPicker::ShowMonths() {
  years->SetActive(false);
  months->SetActive(true);
  titleText->SetText(Terms::labelSelectAMonth());
}

void DateOfBirthPicker::TurnYears(int by) {
  firstYear += by;
  ShowChoice();
}

void DateOfBirthPicker::ChooseYear(int value) {
  year = value;
  ShowChoice();
  ShowMonths();
}

void DateOfBirthPicker::ChooseMonth(int value) {
  month = value;
  ShowChoice();
  ClosePopup();
}

void DateOfBirthPicker::ShowChoice() {
  for (int i = 0; i < MaxYearItems; ++i) {
    Item& item = yearItems[i];
    item.value = firstYear + i;
    item.label->SetText(std::to_string(item.value));
    item.button->SetPressable(item.value >= minimumYear);
    Highlight(item, item.value == year);
  }
  for (const Item& item : monthItems) Highlight(item, item.value == month);
  prevYearsButton->object->SetActive(firstYear > minimumYear);
  nextYearsButton->object->SetActive(firstYear + MaxYearItems <= maximumYear);

  selectedDateContainer->SetActive(month || year);
  selectedMonthButton->object->SetActive(month.has_value());
  selectedYearButton->object->SetActive(year.has_value());
  if (month) selectedMonthText->SetText(ILocalizationManager::GetTranslation(MonthTerm(*month)));
  if (year) selectedYearText->SetText(std::to_string(*year));
}

void DateOfBirthPicker::Highlight(const Item& item, bool on) {
  item.selectionBackground->SetActive(on);
  item.label->SetBold(on);
}
