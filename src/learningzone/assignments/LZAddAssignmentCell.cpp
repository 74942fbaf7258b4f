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
  for (int kept = Chars::Length(title) - 4; kept > 0 && conceptTitle->PreferredSize().x > conceptTitle->object->Width();
       --kept)
    conceptTitle->SetText(std::string(Chars::Trim(Chars::Part(title, 0, kept))) + "...");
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
  const Vec2 size(object->SizeDelta().x, closedHeight + (open ? detailsHeight : 0));
  Tweens::SizeTo(*object, size, unfoldTime).EachStep(this, [this] { ScrollButtonsIntoView(); }).Then(this, [this] {
    details->SetActive(isExpanded);
  });
  Tweens::RotateTo(*dropDownArrow, open ? 90 : 180, unfoldTime);
}

void LZAddAssignmentCell::ScrollButtonsIntoView() {
  if (!isExpanded) return;
  const ScrollView& list = *lzAddAssignment->conceptsScrollRect;
  LayoutNow(*list.content);
  const float hidden = list.object->Corners()[0].y - object->Corners()[0].y;
  if (hidden > 0) list.content->SetPosition(list.content->Position() + Vec2(0, hidden));
}

// --- Adding

Task<void> LZAddAssignmentCell::CompleteLater() {
  if (co_await Add("complete_assignment_later")) lzAddAssignment->DisplayAssignExtraSuccess();
}

Task<void> LZAddAssignmentCell::CompleteNow() {
  if (co_await Add("complete_assignment_now")) co_await LoadQuestions();
}

Task<bool> LZAddAssignmentCell::Add(std::string event) {
  if (lzAddAssignment->isAdding) co_return false;
  AnalyticsManager::LogEvent(event, "concept_id", std::to_string(conceptID));
  const int64_t today = Days::Today();
  if (CurrentStateManager::GetJsonProperty(StateKeys::dayExtraAdded) == today) {
    lzAddAssignment->Zone()->ShowAssignmentAddedTodayModal();
    co_return false;
  }
  if (MonthlyLimitReached() || !co_await AssignAssignment()) co_return false;
  TimesAdded(conceptID).Increment();
  CurrentStateManager::SetJsonProperty(StateKeys::dayExtraAdded, today);
  UserManager::SaveStudentSoon();
  co_return true;
}

bool LZAddAssignmentCell::MonthlyLimitReached() {
  const bool isReached = TimesAdded(conceptID).Count() >= 3;
  if (isReached) lzAddAssignment->DisplayNoMoreThan3();
  return isReached;
}

Task<bool> LZAddAssignmentCell::AssignAssignment() {
  ScopedFlag busy(lzAddAssignment.Get(), lzAddAssignment->isAdding);
  const auto reply = co_await NetworkManager::Instance->AssignAssignment(
      UserManager::student->id, UserManager::student->api_token, conceptID,
      Culture::Invariant().FormatDate(Clock::Utc()), true, lzAddAssignment->assignedBy);
  if (reply.error && co_await WasAddedDespiteLostReply()) co_return true;
  if (reply.error) {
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

// Returns true if the assignment was added, but the reply was lost on a slow network. Without this check, the next tap
// would add it again.
Task<bool> LZAddAssignmentCell::WasAddedDespiteLostReply() {
  if (!UserManager::student) co_return false;
  const int child = UserManager::student->id;
  const std::vector<AddedExtra> before = co_await QuestionDAO::Instance->GetAssignments(child);
  co_await lzAddAssignment->Zone()->GetAssignments();
  const std::vector<AddedExtra> after = co_await QuestionDAO::Instance->GetAssignments(child);
  for (const AddedExtra& each : after) {
    const bool isNew = std::ranges::find(before, each.id, &AddedExtra::id) == before.end();
    if (!isNew || each.concept_id != conceptID) continue;
    assignmentId = each.id;
    co_return true;
  }
  co_return false;
}

Task<void> LZAddAssignmentCell::LoadQuestions() {
  ScopedFlag busy(lzAddAssignment.Get(), lzAddAssignment->isAdding);
  SceneParameters::Parameters next = {
      .conceptId = conceptID, .exercise = ExerciseNames::addedExtra, .assignmentId = assignmentId};
  std::string scene = "ExerciseIntro";
  if (BuildSettings::IsCurrentProduct(Constants::SPELL)) {
    next.viewToShow = "PracticeTest";
  } else {
    const bool isScrolling = co_await QuestionSchedulerManager::IsScrollingConcept(conceptID);
    scene = isScrolling ? "ScrollingConceptExplanation" : "ConceptExplanation";
    next.questions = co_await QuestionDAO::Instance->GetQuestionsFromConceptId(conceptID, 1, 15);
    next.isYesterdaysWork = StreakManager::IsYesterdaysWork();
  }
  // If the list has been closed, perhaps to sign out, don't open a lesson over it. The assignment will be on the path.
  if (lzAddAssignment->object->Get<View>()->IsShown()) SceneParameters::LoadScene(scene, next);
  else lzAddAssignment->assignmentAdded = true;
}
