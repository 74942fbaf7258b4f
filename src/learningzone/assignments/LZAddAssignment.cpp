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

static void SortByTitle(std::vector<Concept>& concepts) {
  const Culture& culture = ILocalizationManager::CurrentCulture();
  std::ranges::sort(concepts, [&](const Concept& a, const Concept& b) {
    const int order = culture.Compare(a.title, b.title);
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
  constexpr int maxYearsApart = 2;
  Decimal age = CurrentStateManager::GetJsonProperty(StateKeys::kelvraAge);
  if (age == 0) age = CurrentStateManager::GetActualAge();
  concepts = co_await QuestionDAO::Instance->GetConceptsWithARECodes({"title", "description"});
  std::erase_if(concepts, [](const Concept& candidate) { return candidate.kelvra_age.value_or(0) <= 0; });
  if (!concepts.empty()) {  // a child who is beyond all concepts still gets the nearest ones
    const auto [youngest, oldest] = std::ranges::minmax(concepts, {}, &Concept::kelvra_age);
    age = std::clamp(age, *youngest.kelvra_age, *oldest.kelvra_age);
  }
  std::erase_if(concepts, [&](const Concept& candidate) {
    return *candidate.kelvra_age < age - maxYearsApart || *candidate.kelvra_age > age + maxYearsApart;
  });
  UpdateSearch("");
}

// --- The search

// Selects the whole text, which is "Search" at first, so that typing replaces it. Waits a frame, because the tap itself
// still places the caret.
void LZAddAssignment::OnSearchSelected() {
  AnalyticsManager::LogEvent("select_content", "content_type", "Add Assignment - Search");
  After(0, this, [this] { SearchInputText->Select(0, Chars::Length(SearchInputText->GetText())); });
}

// Only searches again if the text has changed. A tap on a cell also ends the typing, and the list mustn't change under
// the finger.
void LZAddAssignment::OnSearchEnded(const std::string& input) {
  if (!object->IsActive()) return;  // typing also ends when the scene closes
  if (input.empty()) SearchInputText->SetText(Terms::labelSearch());
  const bool isPlaceholder = input == Terms::labelSearch();
  const std::string query = isPlaceholder ? "" : input;
  if (query != lastInput) UpdateSearch(query);
}

// Returns true if each word is in the title or the code, in the order in which they were typed: "count ten" finds
// "Count to ten".
static bool HasWordsInOrder(const std::string& title, const std::string& code, const std::vector<std::string>& words) {
  for (size_t i = 0; i < words.size(); ++i) {
    const std::string& text = title.contains(words[i]) ? title : code;
    const size_t position = text.find(words[i]);
    if (position == text.npos) return false;
    if (i == 0) continue;

    const size_t previousPosition = text.find(words[i - 1]);
    const bool isInWrongOrder = previousPosition != text.npos && position < previousPosition;
    if (isInWrongOrder) return false;
  }
  return true;
}

// Returns the concepts that have the whole query in their title or code, or at least its words. `query` must be in
// lower case.
static std::vector<Concept> ConceptsMatching(const std::string& query, const std::vector<Concept>& concepts) {
  const Culture& culture = ILocalizationManager::CurrentCulture();
  const std::vector<std::string> words = Chars::Split(query, " ");
  std::vector<Concept> matches = concepts;
  std::erase_if(matches, [&](const Concept& candidate) {
    const std::string title = culture.Lower(candidate.title);
    const std::string code = culture.Lower(CodeOf(candidate));
    const bool hasQuery = title.contains(query) || code.contains(query);
    const bool hasWords = words.size() > 1 && HasWordsInOrder(title, code, words);
    return !hasQuery && !hasWords;
  });
  return matches;
}

// Lists the concepts that match the search. If an assignment is being added, waits first, because its cell still has to
// handle the backend's reply.
Task<void> LZAddAssignment::UpdateSearch(std::string input) {
  lastInput = input;
  co_await Until([this] { return !isAdding; });
  if (lastInput != input) co_return;
  for (const Ref<SceneObject>& cell : addAssignmentGrid->Children()) Destroy(cell);

  const std::string typedText(Chars::Trim(input));  // a tablet's keyboard adds a space after each word
  const std::string query = ILocalizationManager::CurrentCulture().Lower(typedText);
  FilteredConcepts = ConceptsMatching(query, concepts);
  SortByTitle(FilteredConcepts);
  AnalyticsManager::LogEvent("search_assignments", "content", query);
  AnalyticsManager::LogEvent("search_assignments", "results", std::to_string(FilteredConcepts.size()));

  firstConceptShown = 0;
  lastConceptShown = -1;
  if (FilteredConcepts.empty()) co_return CreateCellFromNoResults();
  AddConceptsToScrollView(/*addToTop=*/false);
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
    const int index = addToTop ? firstConceptShown - 1 : lastConceptShown + 1;
    const bool isInList = index >= 0 && index < std::ssize(FilteredConcepts);
    if (!isInList) return;
    if (addToTop) firstConceptShown = index;
    else lastConceptShown = index;
    CreateCellFromConcept(FilteredConcepts[index], addToTop);
  }
}

void LZAddAssignment::RemoveConceptsFromScrollView(bool fromTop) {
  if (isAdding) return;  // the cell still has to handle the backend's reply
  while (addAssignmentGrid->ChildCount() > maxConceptsToShow) {
    const size_t index = fromTop ? 0 : addAssignmentGrid->ChildCount() - 1;
    Destroy(*addAssignmentGrid->Child(index));
    if (fromTop) ++firstConceptShown;
    else --lastConceptShown;
  }
}

float LZAddAssignment::ListHeight() {
  LayoutNow(*addAssignmentGrid);
  return addAssignmentGrid->Height();
}

// Adds cells at the end that the child has nearly reached, and removes cells from the other end. If that changes the
// height above the visible cells, shifts the list to keep them in place, even while they're being dragged.
void LZAddAssignment::CheckScrollRectPosition(Vec2 normalizedScrollPosition) {
  const bool isNearTop = normalizedScrollPosition.y > 0.95f;
  const bool isNearBottom = normalizedScrollPosition.y < 0.05f;
  float heightChangeAbove = 0;
  if (isNearTop && firstConceptShown > 0) {
    const float oldHeight = ListHeight();
    AddConceptsToScrollView(/*addToTop=*/true);
    heightChangeAbove = ListHeight() - oldHeight;
    RemoveConceptsFromScrollView(/*fromTop=*/false);
  } else if (isNearBottom) {
    AddConceptsToScrollView(/*addToTop=*/false);
    const float oldHeight = ListHeight();
    RemoveConceptsFromScrollView(/*fromTop=*/true);
    heightChangeAbove = ListHeight() - oldHeight;
  }
  if (heightChangeAbove != 0) conceptsScrollRect->Shift({0, heightChangeAbove});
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
  okPopup->ShowPopup(
      {.title = Terms::titleAssignmentCompletedThrice(), .message = Terms::messageAssignmentCompletedThrice()});
}

Task<void> LZAddAssignment::CloseButtonOnClick() {
  AnalyticsManager::LogEvent("select_content", "content_type", "Add Assignment - Close");
  object->Get<View>()->Hide();
  co_await Until([this] { return !isAdding; });
  okPopup->ClosePopup();  // otherwise, a late message would still be there next time
  const bool needsRedraw = assignmentAdded;
  assignmentAdded = false;
  if (!needsRedraw) co_return;

  co_await Zone()->RedrawExercises();
  const bool wasAddedByAdult = userEnteredPassword;
  userEnteredPassword = false;
  if (wasAddedByAdult) Util::PromptUserForAppStoreReview();
}
