#include "learningzone/assignments/LZAddAssignment.h"

#include <algorithm>

#include "core/Util.h"
#include "data/QuestionDAO.h"
#include "engine/tasks/Waits.h"
#include "engine/ui/Layout.h"
#include "engine/values/Chars.h"
#include "learningzone/LearningZone.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"
#include "network/AnalyticsManager.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(LZAddAssignment)

static std::string CodeOf(const Concept& concept_) { return concept_.ares.empty() ? "" : concept_.ares[0].code; }

static void SortBy(std::vector<Concept>& concepts, std::string (*getText)(const Concept&)) {
  const Culture& culture = ILocalizationManager::CurrentCulture();
  std::ranges::sort(concepts, [&](const Concept& a, const Concept& b) {
    const int order = culture.Compare(getText(a), getText(b));
    return order != 0 ? order < 0 : a.id < b.id;
  });
}

Ref<LearningZone> LZAddAssignment::Zone() const { return object->GetInParents<LearningZone>(); }

void LZAddAssignment::Start() {
  conceptsScrollRect->onChange.Add(this, [this](Vec2 position) { CheckScrollRectPosition(position); });
  SearchInputText->SetText(Terms::labelSearch());
  SearchInputText->onSelect.Add(this, [this] { OnSearchSelected(); });
  SearchInputText->onEnd.Add(this, [this](const std::string& input) { OnSearchEnded(input); });
  GetConcepts();
}

// Loads the concepts within two years of the child's learning age.
Task<void> LZAddAssignment::GetConcepts() {
  Decimal age = CurrentStateManager::GetJsonProperty(StateKeys::kelvraAge);
  if (age == 0) age = CurrentStateManager::GetActualAge();
  concepts = co_await QuestionDAO::Instance->GetConceptsWithARECodes({"title", "description"});
  std::erase_if(concepts, [](const Concept& one) { return one.kelvra_age.value_or(0) <= 0; });
  if (!concepts.empty()) {
    const auto [youngest, oldest] = std::ranges::minmax(concepts, {}, &Concept::kelvra_age);
    age = std::clamp(age, *youngest.kelvra_age, *oldest.kelvra_age);
  }
  std::erase_if(concepts, [&](const Concept& one) { return *one.kelvra_age < age - 2 || *one.kelvra_age > age + 2; });
  SortBy(concepts, [](const Concept& one) { return one.ares.empty() ? one.title : CodeOf(one); });
  UpdateSearch("");
}

// --- The search

// Selects the word "Search", so that typing replaces it. Waits a frame, because the tap itself still places the caret.
void LZAddAssignment::OnSearchSelected() {
  AnalyticsManager::LogEvent("select_content", "content_type", "Add Assignment - Search");
  After(0, this, [this] { SearchInputText->Select(0, Chars::Length(SearchInputText->GetText())); });
}

// Only searches again if the text has changed. A tap on a cell also ends the typing, and the list mustn't change under
// the finger.
void LZAddAssignment::OnSearchEnded(const std::string& input) {
  if (!object->IsActive()) return;  // typing also ends when the scene closes
  if (input.empty()) SearchInputText->SetText(Terms::labelSearch());
  const std::string wanted = input == Terms::labelSearch() ? "" : input;
  if (wanted != lastInput) UpdateSearch(wanted);
}

// Returns true if all words are there, in the order in which they were typed.
static bool HasWordsInOrder(const std::string& title, const std::string& code, const std::vector<std::string>& words) {
  for (size_t i = 0; i < words.size(); ++i) {
    const std::string& text = title.contains(words[i]) ? title : code;
    if (!text.contains(words[i])) return false;
    const size_t before = i == 0 ? text.npos : text.find(words[i - 1]);
    if (before != text.npos && text.find(words[i]) < before) return false;
  }
  return true;
}

// Lists the concepts that match the search. If an assignment is being added, waits first, because its cell still has to
// handle the backend's reply.
Task<void> LZAddAssignment::UpdateSearch(std::string input) {
  lastInput = input;
  co_await Until([this] { return !isAdding; });
  if (lastInput != input) co_return;
  for (const Ref<SceneObject>& cell : addAssignmentGrid->Children()) Destroy(cell);
  const Culture& culture = ILocalizationManager::CurrentCulture();
  const std::string query = culture.Lower(Chars::Trim(input));  // a tablet's keyboard adds a space after each word
  const std::vector<std::string> words = Chars::Split(query, " ");

  FilteredConcepts = concepts;
  std::erase_if(FilteredConcepts, [&](const Concept& one) {
    const std::string title = culture.Lower(one.title), code = culture.Lower(CodeOf(one));
    return !title.contains(query) && !code.contains(query) &&
           !(words.size() > 1 && HasWordsInOrder(title, code, words));
  });
  SortBy(FilteredConcepts, [](const Concept& one) { return one.title; });
  AnalyticsManager::LogEvent("search_assignments", "content", query);
  AnalyticsManager::LogEvent("search_assignments", "results", std::to_string(FilteredConcepts.size()));

  firstConceptShown = 0;
  lastConceptShown = -1;
  if (FilteredConcepts.empty()) co_return CreateCellFromNoResults();
  AddConceptsToScrollView(false);
  LayoutNow(*addAssignmentGrid);
  conceptsScrollRect->SetVerticalPosition(1);
}

void LZAddAssignment::ClearSearch() {
  AnalyticsManager::LogEvent("select_content", "content_type", "Add Assignment - Clear");
  clearIcon->SetActive(false);
  searchIcon->SetActive(true);
  SearchInputText->SetText(Terms::labelSearch());
  UpdateSearch("");
}

// --- The part of the list that has cells

void LZAddAssignment::CreateCellFromConcept(const Concept& concept_, bool addToTop) {
  auto cell = Instantiate<LZAddAssignmentCell>(addAssignmentCell, addAssignmentGrid.Get());
  if (addToTop) cell->object->SetAsFirstSibling();
  cell->Fill(this, concept_.id, CodeOf(concept_) + ": " + concept_.title, concept_.description);
}

void LZAddAssignment::CreateCellFromNoResults() {
  searchIcon->SetActive(false);
  clearIcon->SetActive(true);
  Instantiate(addAssignmentEmptyCell, addAssignmentGrid.Get());
}

void LZAddAssignment::AddConceptsToScrollView(bool addToTop) {
  for (int i = 0; i < numConceptsToAdd; ++i) {
    if (addToTop ? firstConceptShown == 0 : lastConceptShown + 1 == std::ssize(FilteredConcepts)) return;
    CreateCellFromConcept(FilteredConcepts[addToTop ? --firstConceptShown : ++lastConceptShown], addToTop);
  }
}

bool LZAddAssignment::RemoveConceptsFromScrollView(bool fromTop) {
  const bool isTooLong = !isAdding && addAssignmentGrid->ChildCount() > maxConceptsToShow;
  while (isTooLong && addAssignmentGrid->ChildCount() > maxConceptsToShow) {
    Destroy(*addAssignmentGrid->Child(fromTop ? 0 : addAssignmentGrid->ChildCount() - 1));
    fromTop ? ++firstConceptShown : --lastConceptShown;
  }
  return isTooLong;
}

float LZAddAssignment::ScrollRange() {
  LayoutNow(*addAssignmentGrid);
  return addAssignmentGrid->Height() - conceptsScrollRect->object->Height();
}

// Adds cells at the end that the child has nearly reached, and removes cells from the other end. The visible cells stay
// in place, even while they're being dragged, and a fling continues.
void LZAddAssignment::CheckScrollRectPosition(Vec2 normalizedScrollPosition) {
  const float y = normalizedScrollPosition.y;
  const bool isAtTop = y > 0.95f;
  if (!isAtTop && y >= 0.05f) return;
  AddConceptsToScrollView(isAtTop);
  const float longest = ScrollRange();
  if (!RemoveConceptsFromScrollView(!isAtTop)) return;
  conceptsScrollRect->Shift({0, (isAtTop ? 1 : -1) * (longest - ScrollRange())});
}

void LZAddAssignment::SetActiveCell(const Ref<LZAddAssignmentCell>& activeCell) {
  if (currentExpandedCell) currentExpandedCell->CollapseCell();
  currentExpandedCell = activeCell;
}

// --- Results and closing

void LZAddAssignment::DisplayAssignExtraSuccess() {
  AnalyticsManager::LogEvent("show_modal", "modal_type", "Add Assignment - Complete Later Success");
  assignmentAdded = true;
  okPopup->ShowPopup({.title = Terms::titleSuccess(), .message = Terms::messageAssignmentCompleteLater()});
}

void LZAddAssignment::DisplayNoMoreThan3() {
  AnalyticsManager::LogEvent("show_modal", "modal_type", "Add Assignment - 3 Per Month");
  assignmentAdded = false;
  okPopup->ShowPopup(
      {.title = Terms::titleAssignmentCompletedThrice(), .message = Terms::messageAssignmentCompletedThrice()});
}

Task<void> LZAddAssignment::CloseButtonOnClick() {
  AnalyticsManager::LogEvent("select_content", "content_type", "Add Assignment - Close");
  object->Get<View>()->Hide();
  co_await Until([this] { return !isAdding; });
  okPopup->ClosePopup();  // otherwise, a late message would still be there next time
  if (!std::exchange(assignmentAdded, false)) co_return;
  co_await Zone()->RedrawExercises();
  if (std::exchange(userEnteredPassword, false)) Util::PromptUserForAppStoreReview();
}
