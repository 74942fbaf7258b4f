#include "settings/child/SchoolSearch.h"

#include "data/QuestionDAO.h"
#include "engine/tasks/Waits.h"
#include "engine/values/Chars.h"
#include "localisation/Terms.h"
#include "localisation/terms/settings.h"
#include "network/NetworkManager.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(SchoolSearch)

void SchoolSearch::Awake() {
  searchBox->onChange.Add(this, [this](const std::string&) { GetResults(); });
  // Selects the text, which is the word "Search" at first, so that typing replaces it. Waits for the end of the tap,
  // which also moves the caret.
  auto selectAll = [this] { searchBox->Select(0, Chars::Length(searchBox->GetText())); };
  searchBox->onSelect.Add(this, [this, selectAll] { After(0, this, selectAll); });
}

void SchoolSearch::InitTargetField() {
  const std::string name = UserManager::student ? UserManager::student->school_name : "";
  currentSchool = {.schoolName = name};
  targetField->Placeholder()->SetText(name.empty() ? Terms::labelSearchForASchool() + "..." : name);
}

void SchoolSearch::ShowPopup() {
  Clear();
  searchBox->SetText(Terms::labelSearch());
  schoolSearchPopup->SetActive(true);
  searchBox->BeginEditing();
}

void SchoolSearch::Clear() {
  clearIcon->SetActive(false);
  searchIcon->SetActive(true);
  searchBox->SetText("");
  RemoveRows();
  SetListVisible(false);
}

Task<void> SchoolSearch::GetResults() {
  constexpr int minLength = 3;
  const std::string text = searchBox->GetText();
  const std::optional<Student> student = UserManager::student;
  const bool isPrompt = text == Terms::labelSearch();  // the box starts with the word "Search"
  const bool canSearch = Chars::Length(text) >= minLength && !isPrompt && student;
  if (!canSearch) co_return SetListVisible(false);

  const int country = co_await QuestionDAO::Instance->GetCountryIdFromCountryCode(
      CurrentStateManager::GetJsonProperty(StateKeys::countryCode));
  const auto reply = co_await NetworkManager::Instance->GetSchools(student->id, student->api_token, text, country);
  if (searchBox->GetText() != text) co_return;  // a newer search is under way
  SetListVisible(true);
  if (reply.error || !reply.data) co_return;  // keeps the schools that were found before

  RemoveRows();
  for (const auto& school : reply.data->schools)
    GenerateResultItem(school.name, school.postcode, school.city, school.id);
  if (reply.data->schools.empty()) ShowNothingFound();
}

// Shows the message as a row that can't be pressed.
void SchoolSearch::ShowNothingFound() {
  constexpr int noSchool = -1;
  searchIcon->SetActive(false);
  clearIcon->SetActive(true);
  GenerateResultItem(Terms::labelNoSchoolFound(), /*postcode=*/"", /*city=*/"", noSchool);
}

void SchoolSearch::GenerateResultItem(const std::string& name, const std::string& postcode, const std::string& city,
                                      int locationID) {
  const Ref<SceneObject> row = Duplicate(*resultTemplate, scrollViewContent.Get());
  row->SetScale(1);
  row->Find("SchoolNameText")->Get<Text>()->SetText(name);
  row->Find("PostcodeText")->Get<Text>()->SetText(postcode);
  row->SetActive(true);

  const Ref<Button> button = row->Get<Button>();
  const bool isSchool = locationID > 0;
  button->SetPressable(isSchool);
  button->onClick.Add(this, [=, this] { ResultOnClick(name, postcode, city, locationID); });
}

void SchoolSearch::ResultOnClick(const std::string& name, const std::string& postcode, const std::string& city,
                                 int locationID) {
  currentSchool = {locationID, postcode, city, name};
  targetField->SetText(name);
  schoolSearchPopup->SetActive(false);
  onPick.Call();
}

void SchoolSearch::SetListVisible(bool shown) {
  scrollView->SetActive(shown);
  hint->SetActive(!shown);
}

void SchoolSearch::RemoveRows() {
  for (const Ref<SceneObject>& row : scrollViewContent->Children()) Destroy(row);
}
