#include "scheduling/today/LearningZoneManager.h"

#include <algorithm>

#include "core/BuildSettings.h"
#include "core/Util.h"
#include "data/QuestionDAO.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(LearningZoneManager)

static int Product() { return BuildSettings::Instance->productId; }

// --- Data for the rules

void LearningZoneManager::ClearCache() {
  cachedConcepts.reset();
  numberOfAssignments.reset();
}

Task<LearningZoneManager::Concepts> LearningZoneManager::GetConcepts() {
  if (cachedConcepts) co_return cachedConcepts;
  auto found = co_await QuestionDAO::Instance->GetAllConceptIdsAndKelvraAgesWithColumns();
  cachedConcepts = std::make_shared<const std::vector<Concept>>(std::move(found));
  co_return cachedConcepts;
}

Task<int> LearningZoneManager::GetNearestConceptIdFromKelvraAge(Decimal kelvraAge) {
  const Concepts concepts = co_await GetConcepts();
  auto distance = [&](const Concept& candidate) {
    return candidate.kelvra_age ? (kelvraAge - *candidate.kelvra_age).Abs() : Decimal(INT32_MAX);
  };
  const auto nearest = std::ranges::min_element(*concepts, {}, distance);
  co_return nearest == concepts->end() ? 0 : nearest->id;
}

Task<LearningZoneManager::Ages> LearningZoneManager::GetAges(Decimal fallbackLearningAge) {
  Ages ages;
  const Concepts concepts = co_await GetConcepts();
  for (const Concept& candidate : *concepts) {
    const Decimal age = candidate.kelvra_age.value_or(0);
    if (age <= 0) continue;
    ages.lowest = ages.none ? age : std::min(ages.lowest, age);
    ages.top = std::max(ages.top, age);
    ages.none = false;
  }
  if (ages.none) co_return ages;

  const Decimal learningAge = CurrentStateManager::GetJsonProperty(StateKeys::kelvraAge, fallbackLearningAge);
  ages.learning = std::clamp(learningAge, ages.lowest, ages.top);
  co_return ages;
}

bool LearningZoneManager::Ages::HasLearntEverything() const {
  return learning == top && CurrentStateManager::GetJsonProperty(StateKeys::appCompletionMessageShown);
}

const LearningZoneManager::XADayParameters& LearningZoneManager::GetXADayParameters() {
  if (!paramsXADay) paramsXADay = Util::LoadJson<XADayParameters>("XADayParameters", Product());
  return *paramsXADay;
}

static Task<std::vector<Concept>> AllConceptsOfCountry() {
  return QuestionDAO::Instance->GetAllConceptIdsAndKelvraAgesWithColumns({}, -1, /*shouldReattempt=*/true,
                                                                         /*includeAssignmentOnly=*/true);
}

static bool HasConcept(const std::vector<Concept>& concepts, int id) {
  return std::ranges::find(concepts, id, &Concept::id) != concepts.end();
}

// --- Assignments

Task<std::vector<AddedExtra>> LearningZoneManager::GetAssignments() {
  if (!UserManager::student) co_return {};
  const int student = UserManager::student->id;
  const std::vector<Concept> concepts = co_await AllConceptsOfCountry();
  std::vector<AddedExtra> assignments = co_await QuestionDAO::Instance->GetAssignments(student);
  std::erase_if(assignments, [&](const AddedExtra& assignment) {
    const bool isCompleted = assignment.completed != 0;
    const bool isDue = Clock::Utc() >= ParseUtcOrEarliest(assignment.date_to_show);
    const bool isCustom = assignment.concept_ && assignment.concept_->type_id == Constants::Custom;
    const bool hasQuestions = isCustom || HasConcept(concepts, assignment.concept_id);
    return isCompleted || !isDue || !hasQuestions;
  });
  co_return assignments;
}

Task<int> LearningZoneManager::GetNumberOfAssignments(bool useStoredValue) {
  if (!UserManager::student) co_return 0;
  if (!numberOfAssignments || !useStoredValue) {
    std::vector<AddedExtra> assignments = co_await GetAssignments();
    numberOfAssignments = int(assignments.size());
  }
  co_return numberOfAssignments.value_or(0);
}

Task<bool> LearningZoneManager::IsAssignmentEnabled(bool useStoredAssignmentsValue) {
  co_return co_await GetNumberOfAssignments(useStoredAssignmentsValue) > 0;
}

// --- Rules of every product

Task<bool> LearningZoneManager::IsTrickyQuestionsEnabled() {
  auto ids = CurrentStateManager::GetJsonPropertyList(StateKeys::trickyQuestions);
  const std::vector<Question> questions = co_await QuestionDAO::Instance->GetQuestionsFromIds(ids);
  if (questions.empty()) co_return false;
  const std::vector<Concept> concepts = co_await AllConceptsOfCountry();
  co_return std::ranges::any_of(questions,
                                [&](const Question& question) { return HasConcept(concepts, question.concept_id); });
}

bool LearningZoneManager::IsBaselineEnabled() {
  return Product() != Constants::TABLES && !CurrentStateManager::IsAssessmentDone();
}

bool LearningZoneManager::IsTourEnabled() {
  constexpr int starsOfExperiencedChild = 15;
  return !UserManager::student ||
         CurrentStateManager::GetJsonProperty(StateKeys::totalStarsEarned) < starsOfExperiencedChild;
}

// --- Times tables

static bool AreTablesRated() {
  return !CurrentStateManager::GetJsonProperty(StateKeys::timesTablesData.In(productSection)).IsNull();
}

Task<bool> LearningZoneManager::IsLearnEnabled() {
  if (Product() != Constants::TABLES) co_return false;
  if (!AreTablesRated()) co_return true;
  co_return CurrentStateManager::GetJsonProperty("learnCount", productSection, 0) <=
      GetXADayParameters().MaxLearnCount();
}

Task<bool> LearningZoneManager::IsChallengeEnabled() {
  if (Product() != Constants::TABLES || !AreTablesRated()) co_return false;
  const int challengeCount = CurrentStateManager::GetJsonProperty("challengeCount", productSection, 0);
  co_return challengeCount <= GetXADayParameters().MaxChallengeCount();
}

// --- Spelling

static bool IsSpellingAfterPlacement() {
  return Product() == Constants::SPELL && CurrentStateManager::IsAssessmentDone();
}

// Returns how many times the child has revised since the last new words, or -1 right after the placement.
static int RevisionCount() { return CurrentStateManager::GetJsonProperty(StateKeys::revisedTimes); }

Task<bool> LearningZoneManager::IsReviseEnabled() {
  if (!IsSpellingAfterPlacement()) co_return false;
  // A child without a learning age counts as being at the lowest, and has nothing to revise yet.
  const Ages ages = co_await GetAges(/*fallbackLearningAge=*/0);
  if (ages.none || ages.IsAtLowest()) co_return false;
  if (!co_await IsWordsEnabled()) co_return true;
  co_return RevisionCount() >= 0 && RevisionCount() < revisesAllowedBeforeWords;
}

Task<bool> LearningZoneManager::IsWordsEnabled() {
  if (!IsSpellingAfterPlacement()) co_return false;
  const Ages ages = co_await GetAges(/*fallbackLearningAge=*/4);
  if (ages.none) co_return false;
  if (ages.HasLearntEverything()) co_return false;

  const bool hasPlacementJustEnded = RevisionCount() == -1;
  const bool hasRevisedEnough = RevisionCount() >= revisesRequiredBeforeWords;
  co_return hasPlacementJustEnded || ages.IsAtLowest() || hasRevisedEnough;
}

// --- All results

Task<void> LearningZoneManager::UpdateExerciseEnabledStatesJson() {
  Json states = Json::Object();
  states.Set("assignment", co_await IsAssignmentEnabled(true));
  states.Set("trickyQuestions", co_await IsTrickyQuestionsEnabled());
  switch (Product()) {
    case Constants::MATHS:
    case Constants::ENGLISH:
      states.Set("baseline", IsBaselineEnabled());
      states.Set("newThisWeek", co_await IsNewThisWeekEnabled());
      states.Set("powerUp", co_await IsPowerUpEnabled());
      states.Set("xADay", co_await IsXADayEnabled());
      states.Set("xADaysRequiredForNTW", co_await GetRequiredForNTW());
      states.Set("xADaysRequiredForPU", co_await GetRequiredForPU());
      break;
    case Constants::TABLES:
      states.Set("challenge", co_await IsChallengeEnabled());
      states.Set("learn", co_await IsLearnEnabled());
      break;
    case Constants::SPELL:
      states.Set("baseline", IsBaselineEnabled());
      states.Set("revise", co_await IsReviseEnabled());
      states.Set("words", co_await IsWordsEnabled());
      break;
  }
  states.Set("numberOfAssignments", co_await GetNumberOfAssignments(true));
  CurrentStateManager::SetJsonProperty("exerciseEnabledStates", states, productSection);
}
