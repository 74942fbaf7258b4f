#include "learningzone/assignments/LZAddAssignmentCell.h"

#include <algorithm>

#include "core/BuildSettings.h"
#include "data/QuestionDAO.h"
#include "engine/input/Pointer.h"
#include "engine/tasks/ScopedFlag.h"
#include "engine/tweens/Tween.h"
#include "engine/ui/Layout.h"
#include "engine/values/Chars.h"
#include "engine/values/Clock.h"
#include "engine/values/culture/Culture.h"
#include "learningzone/LearningZone.h"
#include "localisation/Terms.h"
#include "network/AnalyticsManager.h"
#include "network/NetworkManager.h"
#include "scheduling/QuestionSchedulerManager.h"
#include "state/ExerciseNames.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/Days.h"
#include "state/progress/StreakManager.h"

COMPONENT(LZAddAssignmentCell)

namespace {

constexpr float detailsHeight = 250, unfoldTime = 0.3f;
constexpr int maxTimesAMonth = 3;

// Counts how many times a concept was added within 28 days of the first time.
struct TimesAdded {
  std::string countKey, dateKey;

  explicit TimesAdded(int conceptId)
      : countKey(fmt::format("timesSet{}", conceptId)), dateKey(fmt::format("dateSet{}", conceptId)) {}

  int Count() const {
    const UtcTime start = ParseUtcOrEarliest(CurrentStateManager::GetJsonProperty(dateKey, "universal", ""));
    const bool isOpen = start + std::chrono::days(28) > Clock::Utc();
    return isOpen ? CurrentStateManager::GetJsonProperty(countKey, "universal", 0) : 0;
  }
  void Increment() const {
    const int before = Count();
    if (before == 0)
      CurrentStateManager::SetJsonProperty(dateKey, Culture::Invariant().FormatDate(Clock::Utc()), "universal");
    CurrentStateManager::SetJsonProperty(countKey, before + 1, "universal");
  }
};

}  // namespace

void LZAddAssignmentCell::Fill(const Ref<LZAddAssignment>& view, int conceptId, const std::string& title,
                               const std::string& description) {
  lzAddAssignment = view;
  conceptID = conceptId;
  conceptDescription->SetText(description);
  conceptTitle->SetText(title);
  ShortenTitle(title);
}

// If the title is too wide, replaces its end with dots. These need room, too, so at least four letters have to go.
void LZAddAssignmentCell::ShortenTitle(const std::string& title) {
  auto isTooWide = [this] { return conceptTitle->PreferredSize().x > conceptTitle->object->Width(); };
  for (int length = Chars::Length(title) - 4; length > 0 && isTooWide(); --length) {
    const std::string beginning(Chars::Trim(Chars::Part(title, 0, length)));
    conceptTitle->SetText(beginning + "...");
  }
}

// --- Opening

void LZAddAssignmentCell::ExpandCell() {
  AnalyticsManager::LogEvent("expand_assignment", "title", conceptTitle->GetText());
  AnalyticsManager::LogEvent("expand_assignment", "concept_id", std::to_string(conceptID));
  lzAddAssignment->SetActiveCell(this);
  SetExpanded(true);
  Input::IgnoreSecondTap();  // it would close the cell again, or hit a button that has moved under the finger
}

void LZAddAssignmentCell::CollapseCell() {
  AnalyticsManager::LogEvent("shrink_assignment", "concept_id", std::to_string(conceptID));
  if (isExpanded) SetExpanded(false);
}

void LZAddAssignmentCell::SetExpanded(bool open) {
  isExpanded = open;
  Tweens::StopInSubtree(*object);
  details->SetActive(true);
  const float height = closedHeight + (open ? detailsHeight : 0);
  Tweens::SizeTo(*object, {object->SizeDelta().x, height}, unfoldTime)
      .EachStep(this, [this] { ScrollButtonsIntoView(); })
      .Then(this, [this] { details->SetActive(isExpanded); });
  Tweens::RotateTo(*dropDownArrow, open ? 90 : 180, unfoldTime);
}

void LZAddAssignmentCell::ScrollButtonsIntoView() {
  if (!isExpanded) return;
  const ScrollView& list = *lzAddAssignment->conceptsScrollRect;
  LayoutNow(*list.content);
  const float bottomOfList = list.object->Corners()[0].y;
  const float bottomOfCell = object->Corners()[0].y;
  const float hiddenHeight = bottomOfList - bottomOfCell;
  if (hiddenHeight > 0) list.content->SetPosition(list.content->Position() + Vec2(0, hiddenHeight));
}

// --- Adding

Task<void> LZAddAssignmentCell::CompleteLater() {
  const bool isAdded = co_await Add("complete_assignment_later");
  if (isAdded) lzAddAssignment->DisplayAssignExtraSuccess();
}

Task<void> LZAddAssignmentCell::CompleteNow() {
  const bool isAdded = co_await Add("complete_assignment_now");
  if (isAdded) co_await LoadQuestions();
}

// Returns false if the assignment can't be added now. In that case, the child has been told why.
Task<bool> LZAddAssignmentCell::Add(std::string event) {
  if (lzAddAssignment->isAdding) co_return false;
  AnalyticsManager::LogEvent(event, "concept_id", std::to_string(conceptID));
  const int64_t today = Days::Today();
  const bool wasAnyAddedToday = CurrentStateManager::GetJsonProperty(StateKeys::dayExtraAdded) == today;
  if (wasAnyAddedToday) {
    lzAddAssignment->Zone()->ShowAssignmentAddedTodayModal();
    co_return false;
  }
  if (MonthlyLimitReached()) {
    lzAddAssignment->DisplayNoMoreThan3();
    co_return false;
  }

  const bool isAdded = co_await AssignAssignment();
  if (!isAdded) co_return false;
  TimesAdded(conceptID).Increment();
  CurrentStateManager::SetJsonProperty(StateKeys::dayExtraAdded, today);
  UserManager::SaveStudentSoon();
  co_return true;
}

bool LZAddAssignmentCell::MonthlyLimitReached() const { return TimesAdded(conceptID).Count() >= maxTimesAMonth; }

Task<bool> LZAddAssignmentCell::AssignAssignment() {
  ScopedFlag busy(lzAddAssignment.Get(), lzAddAssignment->isAdding);
  const auto reply = co_await NetworkManager::Instance->AssignAssignment(
      UserManager::student->id, UserManager::student->api_token, conceptID,
      Culture::Invariant().FormatDate(Clock::Utc()), /*returnAssignment=*/true, lzAddAssignment->assignedBy);
  if (reply.error) {
    const bool wasAdded = co_await WasAddedDespiteLostReply();
    if (wasAdded) co_return true;
    AnalyticsManager::LogEvent("show_modal", "modal_type", "Add Assignment - Network Error");
    lzAddAssignment->Zone()->okPopup->ShowPopup(
        {.title = Terms::labelError(), .message = Terms::messageUnableToAddAssignment(), .error = true});
    co_return false;
  }

  if (reply.data) {
    assignmentId = reply.data->added_extra.id;
    QuestionDAO::Instance->InsertAssignments({reply.data->added_extra});
  }
  co_return true;
}

// Returns true if the assignment was added, but the reply was lost on a slow network. Also notes its ID. Without this
// check, the next tap would add the assignment again.
Task<bool> LZAddAssignmentCell::WasAddedDespiteLostReply() {
  if (!UserManager::student) co_return false;
  const int childId = UserManager::student->id;
  const std::vector<AddedExtra> before = co_await QuestionDAO::Instance->GetAssignments(childId);
  co_await lzAddAssignment->Zone()->GetAssignments();
  const std::vector<AddedExtra> after = co_await QuestionDAO::Instance->GetAssignments(childId);
  for (const AddedExtra& assignment : after) {
    const bool isNew = std::ranges::count(before, assignment.id, &AddedExtra::id) == 0;
    if (!isNew || assignment.concept_id != conceptID) continue;
    assignmentId = assignment.id;
    co_return true;
  }
  co_return false;
}

Task<void> LZAddAssignmentCell::LoadQuestions() {
  constexpr int questionCount = 15;
  ScopedFlag busy(lzAddAssignment.Get(), lzAddAssignment->isAdding);
  SceneParameters::Parameters next = {
      .conceptId = conceptID, .exercise = ExerciseNames::addedExtra, .assignmentId = assignmentId};
  std::string scene = "ExerciseIntro";
  if (BuildSettings::IsCurrentProduct(Constants::SPELL)) {
    next.viewToShow = "PracticeTest";
  } else {  // begins with the lesson, without the exercise's intro
    const bool isScrolling = co_await QuestionSchedulerManager::IsScrollingConcept(conceptID);
    scene = isScrolling ? "ScrollingConceptExplanation" : "ConceptExplanation";
    next.questions = co_await QuestionDAO::Instance->GetQuestionsFromConceptId(conceptID, 1, questionCount);
    next.isYesterdaysWork = StreakManager::IsYesterdaysWork();
  }

  // If the list has been closed, perhaps to sign out, don't open a lesson over it. The assignment will be on the path.
  const bool isListOpen = lzAddAssignment->object->Get<View>()->IsShown();
  if (isListOpen) SceneParameters::LoadScene(scene, next);
  else lzAddAssignment->assignmentAdded = true;
}
